-- A fight before the fight, while the world is still covered. Much of the code is compiled when it first runs, and drivers that
-- don't know the game yet finish each program when something is first drawn with it: neither is to stop a game in the middle of play.

local Forge = require "ui.forge"
local actor = require "game.actor"
local hero = require "game.hero"
local messages = require "core.messages"
local scenes = require "scene.scenes"

-- Which driver has met everything in an earlier game. It remembers that.
local prefs, key = KX.Utility.PrefsUtil, "VELMORA_DRIVER"

-- Longer than anybody waits, in seconds.
local long = 60

local Extra = actor.kind()
Extra.dissolveDuration = long

-- One creature falls and burns away. Only new drivers need to see one under a spell, and one that just stands there.
local fallen, charmed, bystander = { id = -11 }, { id = -12 }, { id = -13 }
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

local function isThere(body)
  return not body or not body.entity or embodied[body]
end

local function isCast()
  patience = patience or Time.RealTime + 5
  return Time.RealTime > patience or isThere(hero.body) and isThere(bystander) and isThere(charmed) and isThere(fallen)
end

local function play(camera)
  if not fallen.entity then return end
  fallen.entity:PlayRagdollDead({ 0, 2, 0 }, { "Body", "Chest" })
  fallen.entity:PlayDissolveInvisible()
  if not charmed.entity then return end
  messages.send("SLOWDOWN_MODEL", { id = charmed.id, duration = long })
  forge = Forge.open(0.5, 0.5)
  forge:show(401)
  forge:warmUp()
  camera:WarmUp(true)
end

local function finish()
  for _, body in ipairs(extras) do
    if body.entity then body:destroy() end
  end
  if not forge then return end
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
