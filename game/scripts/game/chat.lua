-- What was said to the world, the oldest line first. The player's own database keeps it, so that it is there again tomorrow.

local actor = require "game.actor"
local pb = require "pb"
local server = require "net.server"
local session = require "game.session"

local Record = SQliteUtils.ChatRecord
local channels = pb.enum "game.Chat.Channel"

-- So many lines are kept.
local most = 200

local chat = {
  --- Each with the name of who said it, a text or the id of a recording with its seconds, and when. Between two days stands a line that
  --- has only a "day".
  lines = {},

  --- Somebody has said something, with the line; or, without one, what was said earlier is there.
  changed = Event(),
}

-- Whose lines these are, as the database knows him.
local owner

local function history()
  local app = KX.AppFacade
  if not app.sqliteManager then app.instance:AddManager(KX.Manager.SQliteManager, KX.Manager.SQliteManager()) end
  return app.sqliteManager
end

local function dayOf(time)
  return os.date("%Y-%j", time)
end

local function add(line)
  local last = chat.lines[#chat.lines]
  if last and dayOf(last.time) ~= dayOf(line.time) then
    local isToday = dayOf(line.time) == dayOf(os.time())
    chat.lines[#chat.lines + 1] = { day = isToday and "Today" or os.date("%A, %d %B", line.time), time = line.time }
  end
  chat.lines[#chat.lines + 1] = line
end

local function keep(line)
  local record = Record()
  record.mygbId, record.channelType, record.channelID = owner, channels.WORLD, channels.WORLD
  record.rolename, record.text, record.time = line.name, line.text, line.time
  if line.voice then record.voiceText = ("%s %.1f"):format(line.voice, line.seconds) end
  history():Insert(record)
end

--- Finds what this player has heard before.
local function remember()
  local id = 0
  for _, byte in ipairs { KX.Manager.GameManager.openId:byte(1, -1) } do id = (id * 31 + byte) & math.maxinteger end
  if id == owner then return end
  owner, chat.lines = id, {}
  history():CheckChatRecordLimit(owner, 0, channels.WORLD, most)
  for _, record in ipairs(history():FindRecordsByGbIdOrChannelID(owner, 0, channels.WORLD, most)) do
    local voice, seconds = (record.voiceText or ""):match "^(%x+) ([%d.]+)$"
    add { name = record.rolename, text = record.text, time = record.time, voice = voice, seconds = tonumber(seconds) }
  end
  chat.changed:Run()
end

--- Says something to the world: a text, or what was recorded.
function chat.say(text, voice)
  if voice or text:find "%S" then server.send("Chat", { channel = channels.WORLD, text = text, voice = voice }) end
end

function chat.start()
  session.entered:Add(remember)
  server.on("Chat", function(news)
    if not owner then return end
    local line = { name = news.name, text = news.text, time = os.time() }
    if news.voice ~= "" then line.voice, line.seconds = news.voice, news.seconds end
    add(line)
    keep(line)
    chat.changed:Run(line)
    local speaker = actor.all[news.character]
    if speaker and news.text ~= "" then actor.said:Run(speaker, news.text) end
  end)
end

return chat
