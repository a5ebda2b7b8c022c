-- The way from one scene to the next.

local messages = require "core.messages"
local signal = require "core.signal"

local valley = { "valley", "valley_hamlet", "valley_woods", "valley_shore", "valley_ruin", "valley_folk" }

--- Scenes that others bring along, to be seen around them.
local surroundings = {
  login = valley,
  world = valley,
}

local scenes = {
  --- The scene that is shown, as the client last told.
  current = nil,

  --- The name of the scene that was opened last.
  name = nil,

  --- A scene is about to be left for another one.
  leaving = signal.new(),

  --- A scene is there with all that lies around it.
  ready = signal.new(),

  --- A scene can't be shown; with its name and the reason.
  failed = signal.new(),
}

local levels = KX.AppFacade.resManager

local function whenDone(name, request, action)
  request:AddAction(function()
    if request.isError then scenes.failed:tell(name, request.error) else action() end
  end)
end

--- Leaves the scene for another one. What lies around both stays where it is.
function scenes.open(name)
  local old = scenes.name
  local isNear = old ~= nil and surroundings[old] == surroundings[name]
  scenes.leaving:tell(name)
  scenes.name = name
  whenDone(name, levels:LoadLevel(name, isNear), function()
    if not isNear then return end
    levels:ActivateLevel(name)
    levels:UnloadLevel(old)
  end)
end

function scenes.start()
  messages.on("CHANGE_SCENE", scenes.open)
end

scenes.adapter = {}

function scenes.adapter.start(view)
  local name = scenes.name
  local around = scenes.around ~= surroundings[name] and surroundings[name] or {}
  scenes.current, scenes.around = view, surroundings[name]
  local missing = #around
  if missing == 0 then scenes.ready:tell(name) end
  for _, level in ipairs(around) do
    whenDone(level, levels:LoadLevel(level, true), function()
      missing = missing - 1
      if missing == 0 then scenes.ready:tell(name) end
    end)
  end
end

function scenes.adapter.onDestroy(view)
  if scenes.current == view then scenes.current = nil end
end

return scenes
