-- What Escape opens in the world.

local parts = require "ui.parts"
local panels = require "ui.panels"
local road = require "game.road"

local menu = { onEscape = panels.onEscape }

function menu.onCreate(view)
  parts.onClick(view, "Panel/Resume", function() panels.close(view) end)
  parts.onClick(view, "Panel/Settings", function() panels.openInstead "settings_panel" end)
  parts.onClick(view, "Panel/Leave", road.leave)
  parts.onClick(view, "Panel/Quit", KX.Utility.PUtil.QuitGame)
end

--- The keys begin at the first button, also when the settings are closed.
function menu.onShow(view)
  EventSystem.Current:Select(parts.find(view, "Panel/Resume").GameObject)
end

return menu
