-- Warm-up behind the loading screen: plays a short fight with dummies. Much code is compiled when it first runs, and drivers that don't
-- know the game yet compile each shader when it is first used. Either would cause a hitch during play.

local Forge = require "ui.blade_preview"
local actor = require "game.actor"
local hero = require "game.hero"
local messages = require "core.messages"
local name_plates = require "ui.name_plates"
local scenes = require "scene.scenes"

-- The preference that stores the driver version of the last thorough warm-up. The driver caches the shaders, so that one is enough.
local prefs, key = KX.Utility.PrefsUtil, "VELMORA_DRIVER"

-- The duration of the effects on the warm-up's dummy entities, in seconds: they shall outlast the loading screen.
local longSeconds = 60

local Extra = actor.kind()
Extra.dissolveDuration = longSeconds

-- The dummy entities of the warm-up: a defeated one, which dissolves, and for a new driver also a slowed and an idle one.
local defeated, slowed, idle = { id = -11, name = "Shade" }, { id = -12, name = "Shade" }, { id = -13 }
local dummies = { defeated, slowed, idle }

-- The smith's preview of blades, which uses shaders of its own; nil except during the warm-up for a new driver.
local forge

-- The entities whose models are loaded, as keys.
local hasModel = setmetatable({}, { __mode = "k" })

-- The time until which the scene waits for models, since one that can't be loaded must not block it; nil before the wait.
local waitUntil

local function isNew()
  return prefs.GetString(key, "") ~= GraphicsDevice.Version
end

local function begin(name)
  waitUntil = nil
  if name ~= "world" and name ~= "vaults" then return end
  local x, y, z = hero.body.entity:GetCurrentPositionXYZ()
  for i = 1, isNew() and #dummies or 1 do
    dummies[i].position, dummies[i].modelId = { x + i - 2, y, z + 1, 180 }, 301
    actor.create("Monster", dummies[i], Extra)
  end
end

local function areModelsLoaded()
  waitUntil = waitUntil or Time.RealTime + 5
  if Time.RealTime > waitUntil then return true end
  for _, body in pairs(actor.all) do
    if not hasModel[body] then return false end
  end
  return true
end

local function play(camera)
  if not defeated.entity then return end
  defeated.entity:PlayRagdollDead({ 0, 2, 0 }, { "Body", "Chest" })
  defeated.entity:PlayDissolveInvisible()
  if not slowed.entity then return end
  messages.send("SLOWDOWN_MODEL", { id = slowed.id, duration = longSeconds })
  forge = Forge.open(1, 1)
  forge:show(401)
  forge:warmUp()
  -- Names of defeated players are visible through walls, and damaged entities have a health bar: both need their shaders.
  defeated.isDown, slowed.health, slowed.mostHealth = true, 1, 2
  name_plates.start()
  camera:WarmUp(true)
end

--- Removes everything that the warm-up has created. Returns whether it was a thorough one, for a new driver.
local function clear()
  for _, body in ipairs(dummies) do
    if body.entity then body:destroy() end
  end
  if not forge then return false end
  name_plates.stop()
  defeated.isDown = nil
  forge:close()
  forge = nil
  return true
end

local function finish()
  if clear() then prefs.SetString(key, GraphicsDevice.Version) end
end

local warm_up = {}

function warm_up.start()
  actor.modelLoaded:Add(function(body) hasModel[body] = true end)
  actor.despawning:Add(function(body) hasModel[body] = nil end)
  scenes.opened:Add(begin)
  scenes.areModelsLoaded = areModelsLoaded
  scenes.covered:Add(play)
  scenes.ready:Add(finish)
  -- The scene may be left before it is ready. Its objects are destroyed with it.
  scenes.leaving:Add(clear)
end

return warm_up
