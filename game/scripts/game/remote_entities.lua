-- Remote entities: the other players and the creatures, as received from the server.

local actor = require "game.actor"
local locomotion = require "game.locomotion"
local interpolation = require "game.interpolation"
local combat_config = require "game.combat_config"
local session = require "game.session"
local wardrobe = require "game.wardrobe"

-- Seconds of interpolation towards a received position. Slightly more than the 0.2 s between two updates, so that movement doesn't stop if
-- one is late.
local interpolationTime = 0.25

-- Entities that are further than this from their new position teleport there, in metres.
local teleportDistance = 8

-- An entity falls if it sinks by the first value between two updates and is still this high above the ground, in metres.
local drop, clearance = 0.5, 1

local remote_entities = {}

-- ---- Methods of remote entities ----

local Other = actor.kind()

-- The end of its skills is decided by the server.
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

--- Called at the end of the interpolation. Without a new position, a fall has ended, perhaps on a roof.
function Other:arrive()
  self:fall(false)
end

--- Interpolates towards a position from the server, starting at the one that is shown.
function Other:head(place, speed)
  local at = self.entity:GetClientPos()
  local way = math.abs(place.x - at.X) + math.abs(place.z - at.Z)
  if way > teleportDistance then
    interpolation.stop(self)
    return self:put(place)
  end
  self:fall(not self.kind and not self.isDown and self.gait == "ON_FOOT" and at.Y - place.y > drop
    and place.y - self.entity:GetMapHeight(place.x, place.y, place.z) > clearance)
  if speed > 0 then self:go(speed) end
  -- Without the animation of running if the entity only turns.
  self.entity.isSliding = self.isDown or way < 0.05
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

local Creature = actor.kind(Other)
Creature.delayDie, Creature.dissolveDuration = 4800, 1.6

-- ---- Messages of the server ----

--- Applies the received gait of a player. An unknown one counts as walking.
local function setGait(body, gait)
  if not body.kind then locomotion.take(body, locomotion.numbers[gait] or "ON_FOOT") end
end

--- Spawns an entity. Creatures that this version doesn't know are left out.
local function spawn(news)
  local place, kind = news.place, news.kind
  if kind ~= 0 and not combat_config.creatures[kind] then return end
  local body = {
    id = news.id, name = news.name, position = { place.x, place.y, place.z, place.yaw }, modelId = kind,
    health = news.health, mostHealth = news.most_health, isDown = news.is_down,
  }
  if kind == 0 then
    body.modelId = nil
    wardrobe.dress(body, news.wears)
    body = actor.create("Player", body, Player)
    setGait(body, news.gait)
  else
    body.kind = combat_config.creatures[kind]
    body.name = body.kind.title
    body = actor.create("Monster", body, Creature)
  end
  if news.speed > 0 then body:head(place, news.speed) end
end

local function find(id)
  local body = actor.all[id]
  return body and body.head and body
end

local function clear()
  for _, body in pairs(actor.all) do
    if body.head then body:destroy() end
  end
end

local function on(message, action)
  session.on(message, function(news)
    local body = find(news.character)
    if body then action(body, news) end
  end)
end

function remote_entities.start()
  session.entered:Add(function(world)
    clear()
    for _, character in ipairs(world.near) do spawn(character) end
  end)
  session.on("Appear", function(news) spawn(news.character) end)
  on("Leave", function(body) body:destroy() end)
  on("Move", function(body, news)
    setGait(body, news.gait)
    body:head(news.place, news.speed)
  end)
  on("Stop", function(body, news)
    setGait(body, news.gait)
    body:head(news.place, 0)
  end)
  on("Turn", function(body, news)
    local x, y, z = body.entity:GetCurrentPositionXYZ()
    body:head({ x = x, y = y, z = z, yaw = news.yaw }, 0)
  end)
  on("Wear", function(body, news) wardrobe.dress(body, news.wears) end)
  on("Act", function(body, news) body:act(news.action) end)
end

return remote_entities
