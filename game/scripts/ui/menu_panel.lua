-- The game menu, opened by Escape.

local mirror = require "game.mirror"
local parts = require "ui.parts"
local panels = require "ui.panels"
local game_flow = require "game.game_flow"
local scenes = require "scene.scenes"

local menu = { onEscape = panels.onEscape }

function menu.onCreate(view)
  parts.onClick(view, "Panel/Resume", function() panels.close(view) end)
  parts.onClick(view, "Panel/Settings", function() panels.openInstead "settings_panel" end)
  parts.onClick(view, "Panel/Keys", function() panels.openInstead "keys_panel" end)
  parts.onClick(view, "Panel/Mirror", function() mirror.open() end)
  -- The vaults have no character editor.
  parts.show(view, "Panel/Mirror", scenes.name == "world")
  parts.onClick(view, "Panel/Leave", game_flow.leave)
  parts.onClick(view, "Panel/Quit", KX.Utility.PUtil.QuitGame)
end

--- Selects the first button for keyboard input, whenever the menu appears: also after returning from the settings.
function menu.onShow(view)
  EventSystem.Current:Select(parts.find(view, "Panel/Resume").GameObject)
end

return menu
