-- Scene changes, and the land that is streamed around a scene.

local messages = require "core.messages"

--- Procedural scenes, generated anew for each visit. "tileSize" is in metres.
local dungeons = {
  vaults = { sceneName = "vaults", roomNum = 6, prefabRoomNum = 6, tileSize = 4, width = 96, height = 96 },
}

local scenes = {
  --- For developers: the scene to open at the start in place of the title; nil for the title.
  first = nil,

  --- The name of the land around a scene, by the scene's name. It is streamed by district near the camera.
  surroundings = {
    login = "valley",
    world = "valley",
  },

  --- The client's object of the current scene; nil while there is none.
  current = nil,

  --- The name of the scene that was opened last.
  name = nil,

  --- Whether the scene and its surrounding land are loaded, and the camera is warmed up.
  isReady = false,

  --- Raised before another scene is loaded; with the new scene's name.
  leaving = Event(),

  --- Raised when a scene is loaded, but perhaps not yet its surrounding land; with the scene's name.
  opened = Event(),

  --- Raised with the main camera when everything is loaded and the screen is still covered. This is the time to render things that would
  --- cause a delay when they are first seen.
  covered = Event(),

  --- Returns true when the models of all entities are loaded, or when that takes too long. Until then, the scene stays covered. Set by
  --- game/warm_up.lua.
  areModelsLoaded = function() return true end,

  --- Raised when a scene and its surrounding land are ready; with the scene's name.
  ready = Event(),

  --- Raised when a scene or its surrounding land can't be loaded; with the name of the one that failed, and the reason.
  failed = Event(),
}

local levels = KX.AppFacade.resManager

-- The main camera, disabled until the scene is completely loaded.
local camera

-- The name of the current surrounding land and its load operation, or nil.
local landName, land

-- The load operation of the current scene. The name of the previous scene, set only if both have the same surrounding land.
local stage, previousName

--- Disables the main camera, so that no partly loaded scene is rendered.
local function cover()
  local object = GameObject.FindWithTag "MainCamera"
  camera = object and object:GetComponent(Camera)
  if camera then camera.Enabled = false end
end

local function uncover()
  if camera and alive(camera) then camera.Enabled = true end
end

--- Warms up the shaders and textures of the scene's camera while the screen is covered. Returns whether that is done.
local function warmUp()
  -- The camera that was found first may have belonged to the previous scene.
  if not camera or not alive(camera) then cover() end
  if not camera then return true end
  if not camera.Enabled then
    if not scenes.areModelsLoaded() then return false end
    -- Frees what the previous scene has left behind. Later, that would cause a hitch during play.
    KX.AppFacade.renderManager:Clear()
    KX.Utility.PUtil.ClearMemory()
    camera.Enabled = true
    camera:WarmUp()
    scenes.covered:Run(camera)
  end
  return camera.Warmth == 1
end

local function fail(name, problem)
  landName = nil
  uncover()
  scenes.failed:Run(name, problem)
end

--- Checked each frame: raises "ready" when the scene and the land near it are loaded, and the camera is warmed up.
local function watch()
  if not stage.isDone or land and not land.isDone then return end
  local isWhole = not stage.isError and not (land and land.isError)
  if isWhole and not warmUp() then return end
  OnFrame:Remove(watch)
  if stage.isError then return end
  if land and land.isError then return fail(landName, land.error) end
  scenes.isReady = true
  scenes.ready:Run(scenes.name)
end

local function loaded()
  if not scenes.surroundings[scenes.name] then return stage.progress end
  return stage.isDone and land and land.progress or 0
end

--- Returns the loading progress of the scene, its land and the camera's warm-up, from 0 to 1.
function scenes.progress()
  if not stage then return 0 end
  local warmth = camera and alive(camera) and camera.Enabled and camera.Warmth or 0
  return 0.75 * loaded() + 0.25 * warmth
end

--- Replaces the scene by another one, or loads it anew. If two scenes have the same surrounding land, that stays loaded.
function scenes.open(name)
  local old = scenes.name
  -- The last scene is still loading beside the one that it was to replace. That one is replaced by the new scene now.
  if previousName and not stage.isDone then
    levels:UnloadLevel(old)
    old = previousName
  end
  -- Whether the surrounding land stays loaded: it is the same for both scenes, and has begun to load.
  local isNear = name ~= old and landName ~= nil and landName == scenes.surroundings[name] and landName == scenes.surroundings[old]
  if not isNear then landName, land = nil, nil end
  OnFrame:Remove(watch)
  scenes.leaving:Run(name)
  scenes.name = name
  scenes.isReady = false
  cover()
  previousName = isNear and old
  stage = dungeons[name] and levels:LoadProceduralLevel(name, dungeons[name]) or levels:LoadLevel(name, isNear)
  local request = stage
  request:AddAction(function()
    -- Another scene may have been opened meanwhile.
    if request ~= stage then return end
    if request.isError then return fail(name, request.error) end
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
  -- The old scene is unloaded in a moment. Until then, its camera must not be taken for that of the new scene.
  if previousName then levels:SetSceneEnabled(previousName, false) end
  scenes.opened:Run(scenes.name)
  cover()
  if landName ~= wanted then
    landName = wanted
    -- It may still be loading for a scene that was left at once.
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
  -- The land stays loaded only for a scene that shares it.
  if not previousName then landName, land = nil, nil end
end

return scenes
