-- What developers have besides the game. The settings of "./play --developer" run it, and may name the scene to begin in.

local hud = require "ui.hud"
local room = require "makers.room"
local scenes = require "scene.scenes"
local menu = require "ui.menu_panel"
local panels = require "ui.panels"
local parts = require "ui.parts"
local messages = require "core.messages"

scenes.surroundings.freewalk = "valley"

makers = room

-- Older tools open panels and send messages by these names.
MessageName = setmetatable({}, { __index = function(_, name) return name end })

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

-- ---- In the menu ----

-- They stand at the side, so that one can play on beside them.
local tools = { { "Camera", "camera_panel" }, { "Flight", "flight_panel" }, { "Objects", "hierarchy_panel" } }

--- Opens one in the place of the others, or closes it.
local function switch(panel)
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
      switch(tool[2])
    end
  end
end

return function(scene)
  scenes.first = scene
end
