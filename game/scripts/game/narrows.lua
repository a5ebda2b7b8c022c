-- Between two walls the view turns to where the hero goes: he would run on with nothing but stones before his eyes.

-- The layer of walls.
local walls = 29

-- A wall that is nearer bars the view, in metres.
local reach = 3.5

-- The view follows when he has gone aside for so long, in seconds.
local patience = 0.2

-- He goes aside from the first to the second, in degrees off the view: whoever backs away wants to see before what.
local askew = 12
local back = 120

-- The view has followed when he goes so near ahead, in degrees.
local straight = 3

-- He stumbles along walls: where he goes is reckoned from where he was a moment ago, such a part of a second.
local memory = 6

-- How fast the view turns at most, in degrees a second, and how much faster it gets in each.
local fastest = 170
local vigour = 500

-- Who looks down from above sees his way in any case; from there on, in degrees.
local steep = 35

-- Slower than that he is stuck, in metres a second.
local stuck = 0.8

local narrows = {}

-- Where he was a moment ago, how long he has gone aside, and how fast the view turns now.
local last, since, speed = nil, 0, 0

--- Lets the view be: the player turns it himself, or the hero stands.
function narrows.rest()
  last, since, speed = nil, 0, 0
end

local function isBarred(hero, at, yaw)
  local x, z = reach * math.sin(math.rad(yaw)), reach * math.cos(math.rad(yaw))
  return not hero:CheckCanMoveTo(at, Vector3(at.X + x, at.Y, at.Z + z), walls)
end

--- Goes along with him for a frame. Gives whether the view turns, and whether he is stuck.
function narrows.follow(hero, seconds)
  local at = hero:GetClientPos()
  -- Who has flown or was put elsewhere begins anew.
  last = last and Vector3.Distance(last, at) < reach and last or at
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
    if since < patience or not isBarred(hero, at, view.Y) or not isBarred(hero, at, view.Y + 180) then return false, false end
  elseif math.abs(off) < straight or math.abs(off) > back then
    since, speed = 0, 0
    return false, false
  end
  speed = math.min(speed + vigour * seconds, fastest, math.abs(off) * 5)
  hero:SetCameraPosition({ y = view.Y + (off < 0 and -1 or 1) * math.min(speed * seconds, math.abs(off)) }, false)
  return true, false
end

return narrows
