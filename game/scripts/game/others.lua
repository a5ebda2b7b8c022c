-- The others in the world, players and creatures, as the server tells of them.

local actor = require "game.actor"
local gaits = require "game.gaits"
local gliding = require "game.gliding"
local numbers = require "game.numbers"
local session = require "game.session"
local wardrobe = require "game.wardrobe"

-- The server says five times a second where somebody is. The way there takes a little longer, so that nobody waits for late news.
local stride = 0.25

-- Whoever has more than that to go is put there, in metres.
local leap = 8

-- Whoever sinks so far between two reports, and is still so high above the ground, falls; in metres.
local drop, clearance = 0.5, 1

local others = {}

-- ---- What each of them does ----

local Other = actor.kind()

-- Somebody else decides when a skill is over.
function Other:checkCanMoveBreakSkill()
  return false
end

--- Plays or ends the animation of a free fall.
function Other:fall(falls)
  if falls == (self.falls == true) then return end
  self.falls = falls
  self.entity:SetAnimatorTrigger("freeFall", falls)
  self.entity:SetAnimatorTrigger("freeFallEnd", not falls)
end

--- No further position has come, so that a fall has ended, perhaps on a roof.
function Other:arrive()
  self:fall(false)
end

--- Sets out for where the server saw him, from where he is seen here.
function Other:head(place, speed)
  local at = self.entity:GetClientPos()
  local way = math.abs(place.x - at.X) + math.abs(place.z - at.Z)
  if way > leap then
    gliding.stop(self)
    return self:put(place)
  end
  self:fall(not self.kind and not self.isDown and self.gait == "ON_FOOT" and at.Y - place.y > drop
    and place.y - self.entity:GetMapHeight(place.x, place.y, place.z) > clearance)
  if speed > 0 then self:go(speed) end
  -- Nobody runs to turn round.
  self.entity.isSliding = self.isDown or way < 0.05
  -- Whoever runs goes on for a moment when no news come.
  gliding.start(self, place, stride, speed > 0 and 2 or 1)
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

-- ---- What the server tells ----

--- Lets somebody get on as the server says; on foot, if that is new.
local function take(body, gait)
  if not body.kind then gaits.take(body, gaits.numbers[gait] or "ON_FOOT") end
end

--- Lets somebody come. A creature that this game doesn't know yet is left out.
local function add(news)
  local place, kind = news.place, news.kind
  if kind ~= 0 and not numbers.creatures[kind] then return end
  local body = {
    id = news.id, name = news.name, position = { place.x, place.y, place.z, place.yaw }, modelId = kind,
    health = news.health, mostHealth = news.most_health, isDown = news.is_down,
  }
  if kind == 0 then
    body.modelId = nil
    wardrobe.dress(body, news.wears)
    body = actor.create("Player", body, Player)
    take(body, news.gait)
  else
    body.kind = numbers.creatures[kind]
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

function others.start()
  session.entered:Add(function(world)
    clear()
    for _, character in ipairs(world.near) do add(character) end
  end)
  session.on("Appear", function(news) add(news.character) end)
  on("Leave", function(body) body:destroy() end)
  on("Move", function(body, news)
    take(body, news.gait)
    body:head(news.place, news.speed)
  end)
  on("Stop", function(body, news)
    take(body, news.gait)
    body:head(news.place, 0)
  end)
  on("Turn", function(body, news)
    local x, y, z = body.entity:GetCurrentPositionXYZ()
    body:head({ x = x, y = y, z = z, yaw = news.yaw }, 0)
  end)
  on("Wear", function(body, news) wardrobe.dress(body, news.wears) end)
  on("Act", function(body, news) body:act(news.action) end)
end

return others
