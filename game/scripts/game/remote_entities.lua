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

-- Seconds after the leap of a skill in which reports from it may still arrive. The player can't move again that soon.
local leapReportDelay = 0.2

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

--- Interpolates towards a position from the server, or teleports there if it is far away. The speed is in m/s, and 0 at the end of a
--- movement.
function Other:moveTo(place, speed)
  local at = self.entity:GetClientPos()
  local distance = math.abs(place.x - at.X) + math.abs(place.z - at.Z)
  if distance > teleportDistance then
    interpolation.stop(self)
    return self:teleport(place)
  end
  if speed > 0 then self:setSpeed(speed) end
  -- A defeated player reports where he has landed. Here, he may still be falling.
  if self.isDown and self.entity:IsJumping() then self.entity:OnJumpEnd() end
  -- Suppresses the run animation if the entity is defeated, mounts, or only turns.
  self.entity.isSliding = self.isDown or Time.GameTime < (self.mountsUntil or 0) or distance < (speed > 0 and 0.05 or 0.1)
  -- A moving entity is extrapolated for a moment if the next update is late.
  interpolation.start(self, place, interpolationTime, speed > 0 and 2 or 1)
end

function Other:act(action)
  if self.entity:HasAnimTrigger(action) then self.entity:SetAnimTrigger(action, true) end
end

--- Moves the entity to the position in a Move or Stop from the server.
function Other:receive(message)
  self:moveTo(message.place, message.speed or 0)
end

local Player = actor.kind(Other)
Player.ignoreMapHeight = true

--- Returns the gait in a message. An unknown one counts as on foot.
local function gaitOf(message)
  return locomotion.numbers[message.gait] or "ON_FOOT"
end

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

--- Moves the player to a received position. He is interpolated, so he gets there later, and only then the message's gait and pose apply: with
--- the next message, or at the end of the interpolation. Riding begins and ends at once, because the horse must follow to the position.
--- @param message a Move or Stop from the server
function Player:receive(message)
  -- Ignores the positions reported during the leap of a skill, since the skill itself moves the player here.
  if self.leapsUntil and Time.GameTime < self.leapsUntil + leapReportDelay and (message.speed or 0) > 0 then return end
  self:showMovement()
  local gait = gaitOf(message)
  if gait == "RIDING" or self.gait == "RIDING" then locomotion.setGait(self, gait) end
  self.movement = message
  self:moveTo(message.place, message.speed or 0)
  if not interpolation.isOn(self) then self:showMovement() end
end

--- Applies the gait and the pose of the last received message, unless that has been done.
function Player:showMovement()
  local message = self.movement
  self.movement = nil
  if not message or self.isDown then return end
  locomotion.setGait(self, gaitOf(message))
  self:fall(message.is_falling == true)
  local isDiving = message.is_diving == true
  if isDiving ~= self.entity.isFlyBoost then self.entity:ChangeBoostState(isDiving) end
end

--- Called when the player's interpolation ends.
function Player:arrive()
  self:showMovement()
end

--- Starts or ends the animation of a free fall. A falling player doesn't begin to swim above the water.
function Player:fall(isFalling)
  local entity = self.entity
  if isFalling == entity.isFreeFall then return end
  if isFalling and entity:IsJumping() then entity:OnJumpEnd() end
  entity:SetFreeFall(isFalling)
end

--- Lets a defeated player fall to the ground, also if he is already falling to a position from the server.
function Player:drop()
  self:fall(false)
  Other.drop(self)
end

--- Shows how the player hops onto a horse. He has reached it only when his interpolation ends.
function Player:mount()
  self.mountsUntil, self.entity.isSliding = Time.GameTime + locomotion.mountSeconds + interpolationTime, true
  self.entity:SetAnimatorTrigger("jump", true)
end

--- Performs an action. A jump waits until the player has reached the position at which he has jumped.
function Player:act(action)
  if action == "mount" then return self:mount() end
  if action ~= "jump" then return Other.act(self, action) end
  self.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(interpolationTime))
    if not self.isDown and self.gait ~= "FLYING" then self:jump() end
  end)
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
    locomotion.setGait(body, gaitOf(message))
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
  on("Move", function(body, message) body:receive(message) end)
  on("Stop", function(body, message) body:receive(message) end)
  on("Turn", function(body, message)
    local x, y, z = body.entity:GetCurrentPositionXYZ()
    body:moveTo({ x = x, y = y, z = z, yaw = message.yaw }, 0)
  end)
  on("Wear", function(body, message) wardrobe.dress(body, message.wears) end)
  on("Act", function(body, message) body:act(message.action) end)
end

return remote_entities
