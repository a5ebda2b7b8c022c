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

-- Milliseconds for loading in each frame: in play, and while nobody sees the world.
local unnoticed, covered = levels.loadTimePerFrame, 60

-- What would draw a world that is half there.
local camera

-- The scenes around the present one, once they are asked for.
local around

-- One missing level is told; those after it say nothing new.
local hasFailed

--- Loads as fast as it goes, and draws nothing meanwhile.
local function cover()
  levels.loadTimePerFrame = covered
  local object = GameObject.FindWithTag "MainCamera"
  camera = object and object:GetComponent(Camera)
  if camera then camera.Enabled = false end
end

local function uncover()
  levels.loadTimePerFrame = unnoticed
  if camera and alive(camera) then camera.Enabled = true end
end

local function finish(name)
  uncover()
  scenes.ready:tell(name)
end

local function load(name, isAdded, action)
  local request = levels:LoadLevel(name, isAdded)
  request:AddAction(function()
    if not request.isError then return action() end
    if hasFailed then return end
    hasFailed, around = true, nil
    uncover()
    scenes.failed:tell(name, request.error)
  end)
end

--- Leaves the scene for another one. What lies around both stays where it is.
function scenes.open(name)
  local old = scenes.name
  local isNear = around ~= nil and around == surroundings[name]
  scenes.leaving:tell(name)
  scenes.name, hasFailed = name, false
  cover()
  load(name, isNear, function()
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
  scenes.current = view
  if around == surroundings[name] then return finish(name) end

  cover()
  around = surroundings[name]
  local missing = #around
  for _, level in ipairs(around) do
    load(level, true, function()
      missing = missing - 1
      if missing == 0 then finish(name) end
    end)
  end
end

function scenes.adapter.onDestroy(view)
  if scenes.current == view then scenes.current = nil end
end

return scenes
