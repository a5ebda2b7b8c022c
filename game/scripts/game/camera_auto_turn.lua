-- Turns the camera behind the hero when he runs sideways between two walls. Without that, the player would see nothing but the wall.

-- The physics layer of walls.
local walls = 29

-- The camera turns by itself only between two walls: one before the hero and one behind him, as seen from the camera. This is the maximum
-- distance of each from the hero, in metres.
local wallDistance = 3.5

-- Seconds for which the hero has to move sideways before the camera turns by itself.
local turnDelay = 0.2

-- The minimum angle between the hero's movement and the camera's view, in degrees, that counts as sideways.
local minAngle = 12

-- The angle between the hero's movement and the camera's view, in degrees, beyond which he counts as walking towards the camera. The camera
-- then doesn't turn by itself.
local maxAngle = 120

-- The angle between the hero's movement and the camera's view at which the camera stops turning by itself, in degrees.
local endAngle = 3

-- The rate per second at which the smoothed position approaches the hero's. Without smoothing, his direction would be unsteady along walls.
local smoothing = 6

-- The maximum speed at which the camera turns by itself, in degrees per second.
local maxTurnSpeed = 170

-- The acceleration with which the camera turns by itself, in degrees per second².
local turnAcceleration = 500

-- The camera's pitch, in degrees, from which on it doesn't begin to turn by itself: seen from above, walls hide nothing.
local maxPitch = 35

-- The speed below which the hero counts as stuck, in m/s.
local stuckSpeed = 0.8

local camera_auto_turn = {}

-- The hero's smoothed position, or nil after a reset; the seconds of sideways movement, and the current turning speed of the camera.
local last, sidewaysSeconds, turnSpeed = nil, 0, 0

--- Ends the camera's automatic turn. Called when the player turns the camera or doesn't steer the hero.
function camera_auto_turn.reset()
  last, sidewaysSeconds, turnSpeed = nil, 0, 0
end

local function isBarred(hero, at, yaw)
  local x, z = wallDistance * math.sin(math.rad(yaw)), wallDistance * math.cos(math.rad(yaw))
  return not hero:CheckCanMoveTo(at, Vector3(at.X + x, at.Y, at.Z + z), walls)
end

--- Updates the camera's automatic turn for one frame. Returns whether the camera is turning, and whether the hero is stuck.
function camera_auto_turn.update(hero, seconds)
  local at = hero:GetClientPos()
  -- After a reset, a flight or a teleport, the smoothing starts at the hero's current position.
  last = last and Vector3.Distance(last, at) < wallDistance and last or at
  local x, z = at.X - last.X, at.Z - last.Z
  last = Vector3.Lerp(last, at, math.min(smoothing * seconds, 1))
  if x * x + z * z < (stuckSpeed / smoothing) ^ 2 then
    sidewaysSeconds, turnSpeed = 0, 0
    return false, true
  end

  local view = hero:GetCameraRatationAngle()
  local ahead = math.deg(math.atan(x, z))
  local off = (ahead - view.Y + 540) % 360 - 180
  if turnSpeed == 0 then
    sidewaysSeconds = math.abs(off) > minAngle and math.abs(off) < maxAngle and view.X < maxPitch and sidewaysSeconds + seconds or 0
    if sidewaysSeconds < turnDelay or not isBarred(hero, at, view.Y) or not isBarred(hero, at, view.Y + 180) then return false, false end
  elseif math.abs(off) < endAngle or math.abs(off) > maxAngle then
    sidewaysSeconds, turnSpeed = 0, 0
    return false, false
  end
  turnSpeed = math.min(turnSpeed + turnAcceleration * seconds, maxTurnSpeed, math.abs(off) * 5)
  hero:SetCameraPosition({ y = view.Y + (off < 0 and -1 or 1) * math.min(turnSpeed * seconds, math.abs(off)) }, false)
  return true, false
end

return camera_auto_turn
