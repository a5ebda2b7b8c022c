-- What the panels at the side share: Escape is not for them, but for what lies under them.

local panels = require "ui.panels"

local side = {}

function side.onEscape()
  if not panels.escape() then panels.open "menu_panel" end
  return true
end

return side
