-- The chat history, oldest line first. It is stored in the player's local database, and so available after a restart.

local actor = require "game.actor"
local pb = require "pb"
local server = require "net.server"
local session = require "game.session"

local Record = SQliteUtils.ChatRecord
local channels = pb.enum "game.Chat.Channel"

-- The maximum number of chat lines that are kept when the stored history is loaded.
local maxLines = 200

local chat = {
  --- The chat lines. Each has the name of its author, the time, and a text or a voice recording (its id, and its length in seconds). Where a
  --- new day begins, there is a line with only "beginsDay" and a time.
  lines = {},

  --- Raised with a new chat line, or without one when the stored history is loaded.
  changed = Event(),
}

-- The database id of the player whose chat history is loaded; nil before a player has entered the world.
local owner

local function history()
  local app = KX.AppFacade
  if not app.sqliteManager then app.instance:AddManager(KX.Manager.SQliteManager, KX.Manager.SQliteManager()) end
  return app.sqliteManager
end

local function dayOf(time)
  return os.date("%Y-%j", time)
end

--- Returns the name of a day, such as "Today", by a time in it. "Today" is only right until midnight.
function chat.dayName(time)
  return dayOf(time) == dayOf(os.time()) and "Today" or os.date("%A, %d %B", time)
end

local function add(line)
  local last = chat.lines[#chat.lines]
  if last and dayOf(last.time) ~= dayOf(line.time) then
    chat.lines[#chat.lines + 1] = { beginsDay = true, time = line.time }
  end
  chat.lines[#chat.lines + 1] = line
end

local function store(line)
  local record = Record()
  record.mygbId, record.channelType, record.channelID = owner, channels.WORLD, channels.WORLD
  record.rolename, record.text, record.time = line.name, line.text, line.time
  if line.voice then record.voiceText = ("%s %.1f"):format(line.voice, line.seconds) end
  history():Insert(record)
end

--- Loads the stored chat history of the current player, unless it is loaded already.
local function loadHistory()
  local id = 0
  for _, byte in ipairs { KX.Manager.GameManager.openId:byte(1, -1) } do id = (id * 31 + byte) & math.maxinteger end
  if id == owner then return end
  owner, chat.lines = id, {}
  history():CheckChatRecordLimit(owner, 0, channels.WORLD, maxLines)
  for _, record in ipairs(history():FindRecordsByGbIdOrChannelID(owner, 0, channels.WORLD, maxLines)) do
    local voice, seconds = (record.voiceText or ""):match "^(%x+) ([%d.]+)$"
    add { name = record.rolename, text = record.text, time = record.time, voice = voice, seconds = tonumber(seconds) }
  end
  chat.changed:Run()
end

-- Soft hyphen, zero-width space, byte order mark.
local hidden = { [0xAD] = true, [0x200B] = true, [0xFEFF] = true }

--- Removes invisible characters, which pasted text may contain. The server refuses texts with control characters and marks of the writing
--- direction.
local function removeInvisible(text)
  return (text:gsub(utf8.charpattern, function(letter)
    local code = utf8.codepoint(letter)
    local isInvisible = hidden[code] or code < 0x20 or code >= 0x7F and code <= 0x9F or code >= 0x2028 and code <= 0x202E or code >= 0x2066 and code <= 0x2069
    return isInvisible and "" or letter
  end))
end

--- Sends a chat message: a text, or the id of a voice recording. Ignores a blank text.
function chat.send(text, voice)
  text = removeInvisible(text)
  if voice or text:find "%S" then server.send("Chat", { channel = channels.WORLD, text = text, voice = voice }) end
end

function chat.start()
  session.entered:Add(loadHistory)
  server.on("Chat", function(message)
    if not owner then return end
    local line = { name = message.name, text = message.text, time = os.time() }
    if message.voice ~= "" then line.voice, line.seconds = message.voice, message.seconds end
    add(line)
    store(line)
    chat.changed:Run(line)
    local speaker = actor.all[message.character]
    if speaker and message.text ~= "" then actor.spoke:Run(speaker, message.text) end
  end)
end

return chat
