-- Additions for developers: the asset viewer, the stage, and panels for camera, flight and objects. Run by the settings of "./play
-- --developer", which may name the first scene.

local hud = require "ui.hud"
local room = require "makers.room"
local scenes = require "scene.scenes"
local menu = require "ui.menu_panel"
local panels = require "ui.panels"
local parts = require "ui.parts"
local messages = require "core.messages"

scenes.surroundings.freewalk = "valley"

makers = room

-- The message names in the Lua code of FreeWalkUI: the value of each key is the key itself.
MessageName = setmetatable({}, { __index = function(_, name) return name end })

-- The object by which the Lua code of FreeWalkUI sends messages.
luaMessage = {}

function luaMessage:send(name, body)
  messages.send(name, body)
end

kx.ui = { hud_horiz = { initHorizUI = hud.open } }

function kx.ui:open(name)
  panels.openFixed(name, "World")
end

function kx.ui:close(name)
  local panel = GameObject.Find(name)
  if panel then panels.close(panel:GetComponent(KX.Core.LuaUIView)) end
end

-- ---- Game menu ----

-- Titles and prefabs of the developers' panels in the game menu. They open at the side, so that the game can go on beside them.
local tools = { { "Camera", "camera_panel" }, { "Flight", "flight_panel" }, { "Objects", "hierarchy_panel" } }

--- Opens a developers' panel and closes the others. If it is open already, closes it.
local function toggle(panel)
  local isOpen = GameObject.Find(panel) ~= nil
  for _, tool in ipairs(tools) do kx.ui:close(tool[2]) end
  if not isOpen then kx.ui:open(panel) end
end

local create = menu.onCreate

function menu.onCreate(view)
  create(view)
  for _, tool in ipairs(tools) do
    local button = parts.copy(parts.find(view, "Panel/Settings"))
    button:Find("Text"):GetComponent(Label).Text = tool[1]
    button:GetComponent(UIButton).actionClick = function()
      panels.close(view)
      toggle(tool[2])
    end
  end
end

return function(scene)
  scenes.first = scene
end
