-- The chat of the world: the last lines, and a field that Return opens.

local hud = require "ui.hud"
local keys = require "core.keys"
local pb = require "pb"
local parts = require "ui.parts"
local panels = require "ui.panels"
local server = require "net.server"

local channels = pb.enum "game.Chat.Channel"

-- Long messages leave room for fewer others.
local mostLines, mostBytes = 6, 400
local secondsToRead = 20

local chat = { onEscape = hud.onEscape }

-- The rows from the top, and what they show.
local rows, lines = {}, {}
local field, log

local function show()
  local isFresh = #lines > 0 and (field.IsFocused or Time.RealTime - lines[#lines].time < secondsToRead)
  if log.ActiveSelf ~= isFresh then log:SetActive(isFresh) end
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

local function isFull()
  local bytes = 0
  for _, line in ipairs(lines) do bytes = bytes + #line.text end
  return #lines > mostLines or #lines > 1 and bytes > mostBytes
end

local function add(name, text)
  if not field then return end
  lines[#lines + 1] = { name = name, text = text, time = Time.RealTime }
  while isFull() do table.remove(lines, 1) end
  write()
end

server.on("Chat", function(message) add(message.name, message.text) end)

local function send(text)
  field.Text = ""
  if text:find "%S" then server.send("Chat", { channel = channels.WORLD, text = text }) end
end

-- Looks at the keys when the field has had them: the Return that opens it must not end it, nor the one that ends it open it anew,
-- nor the one that has just closed a panel.
local hasSent, wasCovered = false, false

local function update()
  local isCovered = panels.isAnyOpen()
  local isFree = not field.IsFocused and not hasSent and not isCovered and not wasCovered
  if isFree and keys.wasPressed "speak" then EventSystem.Current:Select(field.GameObject) end
  hasSent, wasCovered = false, isCovered
  show()
end

function chat.onCreate(view)
  -- Without a server there is nobody to talk to.
  parts.show(view, "Chat", server.isHeard)
  if not server.isHeard then return end
  field = parts.get(view, "Chat/Field", InputField)
  log = parts.find(view, "Chat/Lines").GameObject
  local template = parts.find(view, "Chat/Lines/Line")
  rows = { template }
  for i = 2, mostLines do rows[i] = parts.copy(template) end
  field:add_Submitted(function(text)
    hasSent = true
    send(text)
  end)
  write()
  OnLateFrame:Add(update)
end

hud.escaping.chat = function() return field ~= nil and field.IsFocused end

function chat.onDestroy()
  OnLateFrame:Remove(update)
  field, rows, lines = nil, {}, {}
end

return chat
