-- The lanterns of the valley: their lights, and lighting them.

local actor = require "game.actor"
local effects = require "game.effects"
local evening = require "game.evening"
local hero = require "game.hero"
local evening_config = require "cfg.evening"
local interactions = require "game.interactions"
local movement_input = require "game.movement_input"
local objects = require "core.objects"
local scenes = require "scene.scenes"
local server = require "net.server"
local vaults = require "game.vaults"

-- Seconds from the start of the gesture with which the hero lights a lantern until his hand is at the lamp.
local gestureDelay = 0.7

-- Seconds from the start of the hero's gesture until he can try to light a lantern again, unless any is lit before.
local retryDelay = 2

-- Seconds from lighting the lantern that opens the watchtower, or from the defeat of the boss below, until its bell rings. The boss hits the
-- floor at that moment.
local bellDelay = 2

-- Seconds between two strokes of the watchtower's bell.
local strokeInterval = 3.6

-- The number of times that the watchtower's bell is struck.
local strokes = 3

local lanterns = {}

-- The lanterns' transforms by id, and that of the beacon on the watchtower, in scenes that have them.
local posts, beacon = {}, nil

-- The lanterns by id, as objects that react to clicks, and their radius in metres.
local targets, radius = {}, 0.4

-- When the hero can try to light a lantern again.
local nextAttempt = 0

-- Whether the beacon on the watchtower is out because of daylight. That begins before the cutscene of the morning, whose camera is right
-- beside it.
local isDay = false

local function show()
  -- Whether this is the title screen, which shows all lanterns lit.
  local isTitle = scenes.name == "login"
  for id, post in pairs(posts) do objects.child(post, "Flame").GameObject:SetActive(isTitle or evening.burning[id] == true) end
  if beacon then objects.child(beacon, "Flame").GameObject:SetActive(evening.isOpen() and not isDay) end
end

local function followHour()
  local isNow = evening.isDay()
  if isNow == isDay then return end
  isDay = isNow
  show()
end

local function find()
  posts, targets = {}, {}
  local all, light = GameObject.Find "Lanterns", GameObject.Find "Beacon"
  beacon = light and light.Transform
  if not all then return end
  for _, lantern in ipairs(evening_config.lanterns) do
    local post = objects.child(all.Transform, tostring(lantern.id))
    posts[lantern.id] = post
    targets[lantern.id] = { place = post.Position, top = objects.child(post, "Flame/Light").Position, radius = radius }
  end
  show()
end

--- Returns the position of a lantern's light.
function lanterns.lamp(id)
  return objects.child(posts[id], "Flame/Light").Position
end

--- Whether a creature near a lantern's position prevents lighting it.
local function isHaunted(place)
  for _, body in pairs(actor.all) do
    if body.kind and not body.isDown and Vector3.Distance(body.entity:GetClientPos(), place) < evening_config.creatureDistance then return true end
  end
end

--- Plays the hero's gesture, and asks the server to light a lantern.
local function light(id)
  local body, lamp = hero.body, lanterns.lamp(id)
  nextAttempt = Time.GameTime + retryDelay
  movement_input.stop()
  body.entity:SetAgentLookAt(lamp.X, hero.place().Y, lamp.Z, 0)
  body.entity:SetAnimTrigger("light", true)
  server.send("Act", { action = "light" })
  body.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(gestureDelay))
    server.send("Lit", { lights = { id } })
  end)
end

--- Returns the prompt and the action for lighting a dark lantern near a position, or nil. While a creature is near, there is only a prompt.
local function findInteraction(at)
  for id, post in pairs(posts) do
    if not evening.burning[id] and Vector3.Distance(post.Position, at) < interactions.reach and Time.GameTime > nextAttempt then
      if isHaunted(post.Position) then return "The mist is too near to light the lantern" end
      return "Light the lantern", function() light(id) end, targets[id]
    end
  end
end

local function findTargets()
  local found = {}
  for id, target in pairs(targets) do
    if not evening.burning[id] then table.insert(found, target) end
  end
  return found
end

--- A routine that rings the bell below the watchtower, audible in the whole valley and in the vaults.
local function ring()
  coroutine.yield(WaitSeconds(bellDelay))
  for _ = 1, strokes do
    local at = hero.place()
    Sounds.PlayOnce("event:/Fx/Things/Bell", scenes.name == "vaults" and at or Vector3(vaults.gate.X, at.Y, vaults.gate.Z))
    coroutine.yield(WaitSeconds(strokeInterval))
  end
end

--- Plays the effect and the sound of lighting a lantern, whichever player has lit it, and the bell if that opens the watchtower.
--- @param count the number of burning lanterns
local function onLit(id, count)
  if not posts[id] or not hero.body then return end
  local lamp = lanterns.lamp(id)
  nextAttempt = 0
  effects.light(hero.body, lamp)
  hero.body.entity:PlayAudioAt("event:/Fx/Things/Lantern", lamp.X, lamp.Y, lamp.Z, { Burning = count }, false, 0, 0, 0)
  if count == evening_config.lanternsToOpen then hero.body.entity:StartRoutine(ring) end
end

function lanterns.start()
  scenes.ready:Add(find)
  scenes.leaving:Add(function() posts, targets, beacon = {}, {}, nil end)
  evening.changed:Add(show)
  OnFrame:Add(followHour)
  evening.lanternLit:Add(onLit)
  evening.bossDefeated:Add(function()
    if hero.body then hero.body.entity:StartRoutine(ring) end
  end)
  interactions.add(findInteraction)
  interactions.addObjects(findTargets)
end

return lanterns
