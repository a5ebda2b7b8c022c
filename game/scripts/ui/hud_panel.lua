-- What lies over the world while one plays: the chat, the names of others, and the way to the menu.

local parts = require "ui.parts"
local panels = require "ui.panels"
local chat = require "ui.chat"
local plates = require "ui.plates"

local hud = {}

function hud.onCreate(view)
  chat.start(view)
  plates.start(view)
  parts.onClick(view, "Corner/Menu", function() panels.open "menu_panel" end)
  -- What was clicked last on the title screen must not hear of Return any more.
  EventSystem.Current:Select(nil)
end

--- Escape comes here first, since this panel is always open.
function hud.onEscape()
  if chat.isWriting() then return true end
  if not panels.escape() then panels.open "menu_panel" end
  return true
end

function hud.onDestroy()
  chat.stop()
  plates.stop()
end

return hud
