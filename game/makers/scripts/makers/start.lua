-- What developers have besides the game. The settings of "./play --developer" run it, and may name the scene to begin in.

local scenes = require "scene.scenes"
local panels = require "ui.panels"
local messages = require "core.messages"

scenes.surroundings.freewalk = "valley"

-- Older tools open panels and send messages by these names.
UIConst.UI_ID_HUD_HORIZ = "hud_panel"
UIConst.UI_OPEN_FIXED = 4

MessageName = setmetatable({}, { __index = function(_, name) return name end })

luaMessage = {}

function luaMessage:send(name, body)
  messages.send(name, body)
end

kx.ui = {}

function kx.ui:open(name)
  panels.openFixed(name, "World")
end

function kx.ui:close(name)
  local panel = GameObject.Find(name)
  if panel then panels.close(panel:GetComponent(KX.Core.LuaUIView)) end
end

return function(scene)
  scenes.first = scene
end
