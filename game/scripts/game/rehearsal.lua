-- A fight before the fight, while the world is still covered. Much of the code is compiled when it first runs, and drivers that
-- don't know the game yet finish each program when something is first drawn with it: neither is to stop a game in the middle of play.

local Forge = require "ui.forge"
local actor = require "game.actor"
local hero = require "game.hero"
local messages = require "core.messages"
local plates = require "ui.plates"
local scenes = require "scene.scenes"

-- Which driver has met everything in an earlier game. It remembers that.
local prefs, key = KX.Utility.PrefsUtil, "VELMORA_DRIVER"

-- Longer than anybody waits, in seconds.
local long = 60

local Extra = actor.kind()
Extra.dissolveDuration = long

-- One creature falls and burns away. Only new drivers need to see one under a spell, and one that just stands there.
local fallen, charmed, bystander = { id = -11, name = "Shade" }, { id = -12, name = "Shade" }, { id = -13 }
local extras = { fallen, charmed, bystander }

-- The smith's picture, which is drawn in a way of its own.
local forge

-- Who has a body by now.
local embodied = setmetatable({}, { __mode = "k" })

-- Until when the scene waits for bodies: one that can't be loaded keeps nobody out.
local patience

local function isNew()
  return prefs.GetString(key, "") ~= GraphicsDevice.Version
end

local function begin(name)
  patience = nil
  if name ~= "world" and name ~= "vaults" then return end
  local x, y, z = hero.body.entity:GetCurrentPositionXYZ()
  for i = 1, isNew() and #extras or 1 do
    extras[i].position, extras[i].modelId = { x + i - 2, y, z + 1, 180 }, 301
    actor.create("Monster", extras[i], Extra)
  end
end

local function isCast()
  patience = patience or Time.RealTime + 5
  if Time.RealTime > patience then return true end
  for _, body in pairs(actor.all) do
    if not embodied[body] then return false end
  end
  return true
end

local function play(camera)
  if not fallen.entity then return end
  fallen.entity:PlayRagdollDead({ 0, 2, 0 }, { "Body", "Chest" })
  fallen.entity:PlayDissolveInvisible()
  if not charmed.entity then return end
  messages.send("SLOWDOWN_MODEL", { id = charmed.id, duration = long })
  forge = Forge.open(1, 1)
  forge:show(401)
  forge:warmUp()
  -- One who has fallen is found behind walls by his name, and the health of whoever is hurt is below his.
  fallen.isDown, charmed.health, charmed.mostHealth = true, 1, 2
  plates.start()
  camera:WarmUp(true)
end

local function finish()
  for _, body in ipairs(extras) do
    if body.entity then body:destroy() end
  end
  if not forge then return end
  plates.stop()
  fallen.isDown = nil
  forge:close()
  forge = nil
  prefs.SetString(key, GraphicsDevice.Version)
end

local rehearsal = {}

function rehearsal.start()
  actor.embodied:Add(function(body) embodied[body] = true end)
  actor.left:Add(function(body) embodied[body] = nil end)
  scenes.opened:Add(begin)
  scenes.isCast = isCast
  scenes.covered:Add(play)
  scenes.ready:Add(finish)
end

return rehearsal
