-- The miller's horse, for whoever wants to ride. One gets off with the same key, and when there is something to do that needs both feet.

local fight = require "game.fight"
local gaits = require "game.gaits"
local gliding = require "game.gliding"
local hero = require "game.hero"
local offers = require "game.offers"
local scenes = require "scene.scenes"

-- Where it waits, on the map, with its yaw.
local stable = { 158.5, 0, 107, 250 }

-- No number of the server is below 0.
local id = -20

-- Seconds from the ground into the saddle, and how far beside the horse one comes down again, in metres.
local mounting, aside = 0.35, 1

-- So long one reads how to get off, in seconds. The key goes on working.
local reading = 5

-- Nobody leads it home: it goes there by itself when its rider is so far away, in metres.
local forgotten = 70

-- The horse, whether somebody has taken it from its place, and since when the hero sits on it.
local horse, isAway, since

local riding = {}

local function mount()
  local body, entity = hero.body, horse.entity
  local x, y, z, yaw = entity:GetCurrentPositionXYZ()
  body.entity:StopMove()
  body.entity.isSliding = true
  body.entity:SetAnimatorTrigger("jump", true)
  gliding.start(body, { x = x, y = y, z = z, yaw = yaw }, mounting)
  entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(mounting))
    if hero.body ~= body or body.isDown or body.horse then return end
    body.entity:StopNavi()
    body.horse, isAway, since = horse, true, Time.GameTime
    gaits.take(body, "RIDING")
  end)
end

--- Gets off, on the side where there is room.
function riding.dismount()
  local body = hero.body
  if body.gait ~= "RIDING" then return end
  gaits.take(body, "ON_FOOT")
  local at = body.entity:GetClientPos()
  for _, side in ipairs { -aside, aside } do
    local place = at + body.entity.positionAgent.Right * side
    if body.entity:CheckCanMoveTo(at, place) then
      return body:put { x = place.X, y = place.Y, z = place.Z, yaw = body.entity.positionAgent.EulerAngles.Y }
    end
  end
end

local function sendHome()
  isAway = false
  horse:put { x = stable[1], y = stable[2], z = stable[3], yaw = stable[4] }
end

local function offerGround()
  if hero.body.gait == "RIDING" then return Time.GameTime < since + reading and "Get off the horse" or nil, riding.dismount end
end

local function offerHorse(at)
  if not horse or not horse.entity or hero.body.gait == "FLYING" then return end
  local distance = Vector3.Distance(at, horse.entity:GetClientPos())
  if distance < offers.reach then return "Ride the miller's horse", mount end
  if isAway and distance > forgotten then sendHome() end
end

--- The horse of somebody else, who has got off, goes home when that does in his game.
local function letGo(body)
  local left = body.horse
  left.entity:StartRoutine(function()
    repeat
      coroutine.yield(WaitSeconds(1))
      if left.rider then return end
    until body.entity.isSwimming or Vector3.Distance(body.entity:GetClientPos(), left.entity:GetClientPos()) > forgotten
    body.horse = nil
    left:destroy()
  end)
end

function riding.start()
  scenes.ready:Add(function(name)
    horse, isAway = name == "world" and gaits.createHorse(id, stable) or nil, false
  end)
  fight.begins:Add(function(body)
    if body == hero.body then riding.dismount() end
  end)
  hero.swims:Add(function(swims)
    if not swims or hero.body.gait ~= "RIDING" then return end
    gaits.take(hero.body, "ON_FOOT")
    sendHome()
  end)

  -- It is the hero's as long as he sits on it.
  gaits.changed:Add(function(body)
    if body.gait == "RIDING" or not body.horse then return end
    if body == hero.body then body.horse = nil else letGo(body) end
  end)
  offers.add(offerGround)
end

--- Lets him get on, unless he can open something there: the horse stands beside whatever he got off for.
function riding.wait()
  offers.add(offerHorse)
end

return riding
