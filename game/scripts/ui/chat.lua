-- The chat of the world: the last lines, and a field that Return opens.

local pb = require "pb"
local parts = require "ui.parts"
local server = require "net.server"

local manager = KX.AppFacade.uiManager
local channels = pb.enum "game.Chat.Channel"

local mostLines = 6
local secondsToRead = 20

local chat = {}

-- The rows from the top, and what they show.
local rows, lines = {}, {}
local field, log

local function show()
  local now = Time.RealTime
  local isRead = not field.IsFocused and (#lines == 0 or now - lines[#lines].time > secondsToRead)
  if log.ActiveSelf == isRead then log:SetActive(not isRead) end
end

local function write()
  for i, row in ipairs(rows) do
    local line = lines[i]
    row.GameObject:SetActive(line ~= nil)
    if line then
      row:Find("Name"):GetComponent(Label).Text = line.name
      row:Find("Text"):GetComponent(Label).Text = line.text
    end
  end
end

local function add(name, text)
  if not field then return end
  lines[#lines + 1] = { name = name, text = text, time = Time.RealTime }
  if #lines > mostLines then table.remove(lines, 1) end
  write()
end

server.on("Chat", function(message) add(message.name, message.text) end)

local function send(text)
  field.Text = ""
  if text:find "%S" then server.send("Chat", { channel = channels.WORLD, text = text }) end
end

local function update()
  if Keyboard.WasPressed(Key.Return) and not field.IsFocused and not chat.hasSent and not EventSystem.Current.Selected then
    EventSystem.Current:Select(field.GameObject)
  end
  chat.hasSent = false
  show()
end

function chat.start(view)
  field = parts.get(view, "Chat/Field", InputField)
  log = parts.find(view, "Chat/Lines").GameObject
  local template = parts.find(view, "Chat/Lines/Line")
  rows = { template }
  for i = 2, mostLines do
    rows[i] = manager:InsObj(template.GameObject).Transform
    rows[i]:SetParent(template.Parent, false)
  end
  field:add_Submitted(function(text)
    chat.hasSent = true
    send(text)
  end)
  write()
  OnFrame:Add(update)
end

function chat.stop()
  OnFrame:Remove(update)
  field, rows, lines = nil, {}, {}
end

function chat.isWriting()
  return field ~= nil and field.IsFocused
end

return chat
