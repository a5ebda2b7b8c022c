-- The way from one scene to the next.

local messages = require "core.messages"

--- What is laid out anew for everybody who enters, its size in metres.
local dungeons = {
  vaults = { sceneName = "vaults", roomNum = 6, prefabRoomNum = 6, tileSize = 4, width = 96, height = 96 },
}

local scenes = {
  --- The first scene in place of the title, for developers.
  first = nil,

  --- The land around each scene. It comes district by district, where somebody is near.
  surroundings = {
    login = "valley",
    world = "valley",
  },

  --- The scene that is shown, as the client last told.
  current = nil,

  --- The name of the scene that was opened last.
  name = nil,

  --- Whether it is there with all that lies around it.
  isReady = false,

  --- A scene is about to be left for another one.
  leaving = Event(),

  --- A scene is there, and the land around it is still to come; with its name.
  opened = Event(),

  --- A scene is there but still covered. What may be seen later can show itself to the camera now, which is given.
  covered = Event(),

  --- Says whether everybody is there whom one sees at first. Until then nobody looks.
  isCast = function() return true end,

  --- A scene is there with all that lies around it.
  ready = Event(),

  --- A scene can't be shown; with its name and the reason.
  failed = Event(),
}

local levels = KX.AppFacade.resManager

-- What would draw a world that is half there.
local camera

-- The land around the present scene, and its load.
local around, land

-- The load of the scene itself, and the name of the scene beside which it loads.
local stage, neighbour

--- Draws nothing of a world that is half there.
local function cover()
  local object = GameObject.FindWithTag "MainCamera"
  camera = object and object:GetComponent(Camera)
  if camera then camera.Enabled = false end
end

local function uncover()
  if camera and alive(camera) then camera.Enabled = true end
end

--- Has the camera get ready for all that is there, while nobody looks; false until it is.
local function warmUp()
  if not camera or not alive(camera) then return true end
  if not camera.Enabled then
    if not scenes.isCast() then return false end
    -- What the way here has left behind goes now. Later it would stop the game in the middle of play.
    KX.AppFacade.renderManager:Clear()
    KX.Utility.PUtil.ClearMemory()
    camera.Enabled = true
    camera:WarmUp()
    scenes.covered:Run(camera)
  end
  return camera.Warmth == 1
end

local function fail(name, problem)
  around = nil
  uncover()
  scenes.failed:Run(name, problem)
end

--- Waits until the scene and all of its land that is near are there, and can be drawn without a delay.
local function watch()
  if not stage.isDone or land and not land.isDone then return end
  local isWhole = not stage.isError and not (land and land.isError)
  if isWhole and not warmUp() then return end
  OnFrame:Remove(watch)
  if stage.isError then return end
  if land and land.isError then return fail(around, land.error) end
  scenes.isReady = true
  scenes.ready:Run(scenes.name)
end

local function loaded()
  if not scenes.surroundings[scenes.name] then return stage.progress end
  return stage.isDone and land and land.progress or 0
end

--- How much of the scene and its land is there and ready to be drawn, from 0 to 1.
function scenes.progress()
  if not stage then return 0 end
  local warmth = camera and alive(camera) and camera.Enabled and camera.Warmth or 0
  return 0.75 * loaded() + 0.25 * warmth
end

--- Leaves the scene for another one. What lies around both stays where it is.
function scenes.open(name)
  local old = scenes.name
  local isNear = around ~= nil and around == scenes.surroundings[name]
  scenes.leaving:Run(name)
  scenes.name = name
  scenes.isReady = false
  cover()
  neighbour = isNear and old
  stage = dungeons[name] and levels:LoadProceduralLevel(name, dungeons[name]) or levels:LoadLevel(name, isNear)
  stage:AddAction(function()
    if stage.isError then return fail(name, stage.error) end
    if not isNear then return end
    levels:ActivateLevel(name)
    levels:UnloadLevel(old)
  end)
end

function scenes.start()
  messages.on("CHANGE_SCENE", function(name) scenes.open(scenes.first or name) end)
end

scenes.adapter = {}

function scenes.adapter.start(view)
  scenes.current = view
  local wanted = scenes.surroundings[scenes.name]
  -- It goes in a moment. Until then its camera would be taken for that of the new scene.
  if neighbour then levels:SetSceneEnabled(neighbour, false) end
  scenes.opened:Run(scenes.name)
  cover()
  if around ~= wanted then
    around = wanted
    -- It may still be on its way for a scene that was left at once.
    if wanted then levels:UnloadLevel(wanted) end
    land = wanted and levels:StreamLoadLevel(wanted, true)
  end
  OnFrame:Remove(watch)
  OnFrame:Add(watch)
end

function scenes.adapter.onDestroy(view)
  if scenes.current ~= view then return end
  scenes.current = nil
  OnFrame:Remove(watch)
  -- Only a neighbour leaves the land where it is.
  if not neighbour then around, land = nil, nil end
end

return scenes
