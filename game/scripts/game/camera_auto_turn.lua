-- Turns the camera behind the hero when he runs sideways between two walls. Without that, the player would see nothing but the wall.

-- The physics layer of walls.
local walls = 29

-- The distance within which a wall counts, in metres.
local wallDistance = 3.5

-- Seconds of sideways movement before the camera turns.
local turnDelay = 0.2

-- Movement counts as sideways between these two angles to the camera, in degrees. A hero who backs away keeps the camera on what he
-- retreats from.
local askew = 12
local back = 120

-- The turn ends at this angle between movement and camera, in degrees.
local straight = 3

-- The rate per second at which the smoothed position follows the hero. The direction of movement is taken from it, since he moves unevenly
-- along walls.
local memory = 6

-- The maximum speed of the turn, in degrees per second, and its acceleration per second.
local fastest = 170
local turnAcceleration = 500

-- The camera's pitch, in degrees, from which on there is no turn: seen from above, walls hide nothing.
local steep = 35

-- The speed below which the hero counts as stuck, in m/s.
local stuck = 0.8

local camera_auto_turn = {}

-- The hero's smoothed position, the seconds of sideways movement, and the current speed of the turn.
local last, since, speed = nil, 0, 0

--- Ends the turn: the player turns the camera, or the hero stands still.
function camera_auto_turn.rest()
  last, since, speed = nil, 0, 0
end

local function isBarred(hero, at, yaw)
  local x, z = wallDistance * math.sin(math.rad(yaw)), wallDistance * math.cos(math.rad(yaw))
  return not hero:CheckCanMoveTo(at, Vector3(at.X + x, at.Y, at.Z + z), walls)
end

--- Updates the turn for one frame. Returns whether the camera is turning, and whether the hero is stuck.
function camera_auto_turn.follow(hero, seconds)
  local at = hero:GetClientPos()
  -- Starts anew after a flight or a teleport.
  last = last and Vector3.Distance(last, at) < wallDistance and last or at
  local x, z = at.X - last.X, at.Z - last.Z
  last = Vector3.Lerp(last, at, math.min(memory * seconds, 1))
  if x * x + z * z < (stuck / memory) ^ 2 then
    since, speed = 0, 0
    return false, true
  end

  local view = hero:GetCameraRatationAngle()
  local ahead = math.deg(math.atan(x, z))
  local off = (ahead - view.Y + 540) % 360 - 180
  if speed == 0 then
    since = math.abs(off) > askew and math.abs(off) < back and view.X < steep and since + seconds or 0
    if since < turnDelay or not isBarred(hero, at, view.Y) or not isBarred(hero, at, view.Y + 180) then return false, false end
  elseif math.abs(off) < straight or math.abs(off) > back then
    since, speed = 0, 0
    return false, false
  end
  speed = math.min(speed + turnAcceleration * seconds, fastest, math.abs(off) * 5)
  hero:SetCameraPosition({ y = view.Y + (off < 0 and -1 or 1) * math.min(speed * seconds, math.abs(off)) }, false)
  return true, false
end

return camera_auto_turn
