-- Common code of the developers' panels at the side: Escape goes to the panel below them.

local panels = require "ui.panels"

local side = {}

function side.onEscape()
  if not panels.escape() then panels.open "menu_panel" end
  return true
end

return side
