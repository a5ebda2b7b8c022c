-- Remote entities: the other players and the creatures, as received from the server.

local actor = require "game.actor"
local locomotion = require "game.locomotion"
local interpolation = require "game.interpolation"
local combat_config = require "game.combat_config"
local session = require "game.session"
local wardrobe = require "game.wardrobe"

-- Seconds of interpolation towards a received position. Slightly more than the 0.2 s between two updates, so that movement doesn't stop if
-- one is late (jitter).
local interpolationTime = 0.25

-- The distance to a new position, in metres, beyond which an entity teleports there.
local teleportDistance = 8

-- A player on foot falls if his new position is more than minFallDrop metres below the last one, and more than minFallHeight metres above
-- the ground.
local minFallDrop, minFallHeight = 0.5, 1

-- The maximum length of a creature's spawn animation, in seconds. Until then, hits don't interrupt it.
local spawnTime = 2

-- The distance between the front and the hind feet of the creatures on four legs, in metres. These tilt with the ground.
local stances = { creeper = 0.8, hulk = 0.8 }

local remote_entities = {}

-- ---- Methods of remote entities ----

local Other = actor.kind()

-- Returns false: movement doesn't interrupt the skill of a remote entity.
function Other:checkCanMoveBreakSkill()
  return false
end

--- Starts or ends the animation of a free fall.
function Other:fall(falls)
  if falls == (self.falls == true) then return end
  self.falls = falls
  self.entity:SetAnimatorTrigger("freeFall", falls)
  self.entity:SetAnimatorTrigger("freeFallEnd", not falls)
end

--- Called when the entity's interpolation ends. Ends the animation of a fall: the entity has landed, perhaps on a roof.
function Other:arrive()
  self:fall(false)
end

--- Interpolates towards a position from the server, or teleports there if it is far away. The speed is in m/s, and 0 at the end of a
--- movement.
function Other:moveTo(place, speed)
  local at = self.entity:GetClientPos()
  local distance = math.abs(place.x - at.X) + math.abs(place.z - at.Z)
  if distance > teleportDistance then
    interpolation.stop(self)
    return self:teleport(place)
  end
  self:fall(not self.kind and not self.isDown and self.gait == "ON_FOOT" and at.Y - place.y > minFallDrop
    and place.y - self.entity:GetMapHeight(place.x, place.y, place.z) > minFallHeight)
  if speed > 0 then self:setSpeed(speed) end
  -- A defeated player reports where he has landed. Here, he may still be falling.
  if self.isDown and self.entity:IsJumping() then self.entity:OnJumpEnd() end
  -- Suppresses the run animation if the entity is defeated or only turns.
  self.entity.isSliding = self.isDown or distance < 0.05
  -- A moving entity is extrapolated for a moment if the next update is late.
  interpolation.start(self, place, interpolationTime, speed > 0 and 2 or 1)
end

function Other:act(action)
  if action == "jump" then
    self:jump()
  elseif self.entity:HasAnimTrigger(action) then
    self.entity:SetAnimTrigger(action, true)
  end
end

local Player = actor.kind(Other)
Player.ignoreMapHeight = true

--- Lets the horse of a player who has dismounted run on to where he got off. It was behind that position, since riders are interpolated.
--- @param place the player's first position after he dismounted, beside the horse
local function finishRide(horse, place)
  local _, y, _, yaw = horse.entity:GetCurrentPositionXYZ()
  local at, ahead = horse.entity:GetClientPos(), horse.entity.positionAgent.Forward
  local distance = (place.x - at.X) * ahead.X + (place.z - at.Z) * ahead.Z
  if distance < 0.1 or distance > teleportDistance then return end
  interpolation.start(horse, { x = at.X + ahead.X * distance, y = y, z = at.Z + ahead.Z * distance, yaw = yaw }, interpolationTime)
  horse.entity:StartMoveAnim(distance / interpolationTime)
end

function Player:moveTo(place, speed)
  local horse = self.horse
  if horse and not horse.rider and horse.mustFinishRide then
    horse.mustFinishRide = false
    finishRide(horse, place)
  end
  Other.moveTo(self, place, speed)
end

local Creature = actor.kind(Other)
Creature.delayDie, Creature.dissolveDuration = 4800, 1.6

--- Plays the spawn animation of a creature that has just spawned: it rises out of the ground.
function Creature:onModelLoaded()
  Other.onModelLoaded(self)
  if not self.isSpawning then return end
  self.isSpawning, self.risenAt = false, Time.GameTime + spawnTime
  self.entity:SetAnimatorTrigger("born", true)
  self.entity:RevertDissolveInvisible()
end

-- ---- Messages of the server ----

--- Applies the received gait of a player (on foot, riding or flying), a number of the protocol's enum Gait. An unknown one counts as on foot.
local function setGait(body, gait)
  if not body.kind then locomotion.setGait(body, locomotion.numbers[gait] or "ON_FOOT") end
end

--- Spawns an entity from the server's description. Leaves out creatures that this version doesn't know.
local function spawn(message)
  local place, kind = message.place, message.kind
  if kind ~= 0 and not combat_config.creatures[kind] then return end
  local body = {
    id = message.id, name = message.name, position = { place.x, place.y, place.z, place.yaw }, modelId = kind,
    health = message.health, mostHealth = message.most_health, isDown = message.is_down,
  }
  if kind == 0 then
    body.modelId = nil
    wardrobe.dress(body, message.wears)
    body = actor.create("Player", body, Player)
    setGait(body, message.gait)
  else
    body.kind = combat_config.creatures[kind]
    body.name, body.stance = body.kind.title, stances[body.kind.name]
    body.isSpawning = message.is_spawning
    body = actor.create("Monster", body, Creature)
  end
  if message.speed > 0 then body:moveTo(place, message.speed) end
end

local function find(id)
  local body = actor.all[id]
  return body and body.moveTo and body
end

local function clear()
  for _, body in pairs(actor.all) do
    if body.moveTo then body:destroy() end
  end
end

local function on(name, action)
  session.on(name, function(message)
    local body = find(message.character)
    if body then action(body, message) end
  end)
end

function remote_entities.start()
  session.entered:Add(function(world)
    clear()
    for _, character in ipairs(world.near) do spawn(character) end
  end)
  session.on("Appear", function(message) spawn(message.character) end)
  on("Leave", function(body) body:destroy() end)
  on("Move", function(body, message)
    setGait(body, message.gait)
    body:moveTo(message.place, message.speed)
  end)
  on("Stop", function(body, message)
    setGait(body, message.gait)
    body:moveTo(message.place, 0)
  end)
  on("Turn", function(body, message)
    local x, y, z = body.entity:GetCurrentPositionXYZ()
    body:moveTo({ x = x, y = y, z = z, yaw = message.yaw }, 0)
  end)
  on("Wear", function(body, message) wardrobe.dress(body, message.wears) end)
  on("Act", function(body, message) body:act(message.action) end)
end

return remote_entities
