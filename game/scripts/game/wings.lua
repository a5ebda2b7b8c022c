-- Gliding with the watchman's wings: a second jump in mid-air opens them. They can't gain height, except for a short lift at the start.

local locomotion = require "game.locomotion"
local hero = require "game.hero"
local movement_input = require "game.movement_input"
local objects = require "core.objects"
local views = require "cfg.views"

-- The minimum height above the ground at which the wings open, in metres.
local minHeight = 0.5

-- The height above the ground at which the flight ends, in metres.
local landingHeight = 0.8

-- The speed at which the hero rises at the start of a flight, in m/s.
local liftSpeed = 4.5

-- The duration of the lift at the start of the flight, in seconds.
local liftSeconds = 0.8

-- Seconds without progress, at a wall or on a roof, after which the wings close.
local stuckSeconds = 1

-- The speed of level flight, in m/s.
local glideSpeed = 8

-- The speed that looking straight down adds, and straight up subtracts, in m/s. The flight's speed stays between 2 m/s and maxSpeed.
local diveSpeed = 12

-- The maximum speed of the flight, in m/s.
local maxSpeed = 13

-- The sink rate of the flying hero, in m/s.
local sinkSpeed = 1.4

-- The speed from which on the flight is a fast dive, with a pose, a wider view and a radial blur, and the lower one at which that ends, in m/s.
local boostSpeed, boostEndSpeed = 11.5, 11

-- The camera's pitch after the flight, in degrees: that of the normal view. Otherwise, it would look at the ground after a dive.
local walkingPitch = views[2].cameraData.defaultAngle[1]

-- The gravity of the fall after the flight, in m/s²: lower than that of jumps, for a soft landing.
local gravity = 12

local wings = {
  --- Raised when the wings open or close; with whether they are open.
  changed = Event(),
}

-- Settings of the client's flight: the sink rate after the initial lift, and the current speed. The tables are reused in each frame.
local sinking, speed = { verticalFlyMax = sinkSpeed, verticalFlySpeedUp = 5, verticalBoostMax = sinkSpeed, verticalBoostSpeedUp = 5 }, {}
-- The client's object of the flying hero (nil when he isn't flying), the start time of the flight, and whether the radial blur is shown.
local entity, since, isBlurred = nil, nil, false

-- The position at which the hero last made progress, and when that was.
local reached, reachedAt

-- The hero's projected shadow during the flight, and the transform of the sun, if any.
local shadow, sun

--- Shows or hides the radial blur.
local function blur(wanted)
  if isBlurred == wanted then return end
  isBlurred = wanted
  local eye = GameObject.FindWithTag "MainCamera"
  local effects = eye and eye.Transform.Parent:GetComponent(KX.Game.CameraEffectView)
  if not effects then return end
  if wanted then effects:PlayRadialBlurLoop "rush" else effects:KillRadialBlurLoop() end
end

--- Projects the flying hero's shadow onto the ground in the direction of the sunlight.
local function throwShadow()
  if not sun then return end
  local at, way = entity:GetClientPos(), sun.Forward
  shadow:SetPositionAndRotation(Vector3(at.X - 5 * way.X, at.Y + 1 - 5 * way.Y, at.Z - 5 * way.Z), sun.Rotation)
end

--- Whether the entity that began the flight is still the hero, and not one of a previous scene.
local function isThere()
  return hero.body ~= nil and hero.body.entity == entity
end

local function height()
  local at = entity:GetClientPos()
  return at.Y - entity:GetMapHeight(at.X, at.Y, at.Z)
end

function wings.fold()
  if not entity then return end
  local flyer, stays = entity, isThere()
  entity = nil
  blur(false)
  OnFrame:Remove(wings.glide)
  movement_input.fly(false)
  if not stays then return end
  shadow.GameObject:SetActive(false)
  locomotion.setGait(hero.body, "ON_FOOT")
  flyer:SetCameraPosition({ x = walkingPitch }, false)
  if not flyer.isFreeFall then flyer:PlayJump(0, gravity) end
  wings.changed:Run(false)
end

--- Whether an obstacle has held the flying hero for too long, so that the flight must end.
local function isStuck()
  local at, now = entity:GetClientPos(), Time.GameTime
  if not reached or Vector3.Distance(at, reached) > 0.2 then reached, reachedAt = at, now end
  return now > reachedAt + stuckSeconds
end

--- Updates the flight each frame: looking down makes the hero faster, looking up slower. Folds the wings near the ground or at an obstacle.
function wings.glide()
  if not isThere() then return wings.fold() end
  throwShadow()
  if Time.GameTime > since + liftSeconds then
    if height() < landingHeight or isStuck() then return wings.fold() end
    entity:SetFlyProperty(sinking)
    entity:OnFlyUpDown(true, false)
  end
  local down = math.sin(math.rad((entity:GetCameraRatationAngle().X + 180) % 360 - 180))
  local wanted = math.max(2, math.min(maxSpeed, glideSpeed + diveSpeed * down))
  speed.forwardFlyMax, speed.forwardBoostMax = wanted, wanted
  entity:SetFlyProperty(speed)
  local isFast = wanted > (isBlurred and boostEndSpeed or boostSpeed)
  if isFast ~= isBlurred then entity:ChangeBoostState(isFast) end
  blur(isFast)
end

function wings.spread()
  local body = hero.body
  if entity or not body then return end
  entity = body.entity
  if height() < minHeight then
    entity = nil
    return
  end
  if entity:IsJumping() then entity:OnJumpEnd() end
  entity:SetFlyProperty {
    forwardFlySpeedUp = 9, forwardBoostSpeedUp = 9,
    verticalFlyMax = liftSpeed, verticalFlySpeedUp = 20, verticalBoostMax = liftSpeed, verticalBoostSpeedUp = 20,
  }
  entity:SetFlyMode(KX.Entites.FlyMode.Gyro)
  entity:SetAutoForward(true)
  locomotion.setGait(body, "FLYING")
  entity:OnFlyUpDown(true, true)
  since, reached = Time.GameTime, nil
  local light = GameObject.FindWithTag "MainLight"
  shadow, sun = objects.child(entity.Transform, "Shadow below"), light and light.Transform
  shadow.GameObject:SetActive(sun ~= nil)
  entity:SetCameraPosition({ x = 4 }, false)
  movement_input.fly(true)
  OnFrame:Add(wings.glide)
  wings.changed:Run(true)
end

function wings.start()
  -- Being defeated changes the gait, and so also ends the flight.
  locomotion.changed:Add(function(body)
    if body == hero.body and body.gait ~= "FLYING" then wings.fold() end
  end)
  hero.jumpedInAir:Add(function()
    if not entity then return wings.spread() end
    -- A player who falls off an edge may press the key twice in the air, as the hint says.
    if Time.GameTime > since + liftSeconds then wings.fold() end
  end)
end

return wings
