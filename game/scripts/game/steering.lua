-- From the hand to the hero: the stick, which keys pull too, leads him, and the pad turns the camera. The motor follows at once, so
-- the weight is here: he gets going, turns and comes to a stand.

local keys = require "core.keys"
local narrows = require "game.narrows"

local input = KX.FrameworkFacade.inputManager

-- How fast he gets going and stops, in shares of his full speed a second.
local vigour, brake = 5, 7

-- His first step, so that he answers the key at once.
local firstStep = 0.35

-- Who walks goes at this share.
local walk = 0.3

-- Degrees a second.
local agility = 700

-- On wings: how far the keys turn him at most, and how soon, as shares of what the client turns.
local lean, ease = 0.3, 1

local steering = {
  --- Whether the player leads the hero. Nobody walks off while a panel is open.
  isOn = true,

  --- How fast he shall go, as a share of his full speed.
  pace = 0,
}

-- Whom the hand leads.
local hero

-- The last frame in which the stick reported its position.
local steeredAt = 0

-- Where the stick points, and where that leads him since the view turned by itself: whoever runs aside goes on as he went.
local pointed, course

-- So near ahead, in degrees, he goes where one looks in any case; and so far a stick leaps that is pulled anew.
local nearlyAhead, newWay = 50, 30

-- Whether he is on wings, and how far he leans aside and up. The key with which he ran counts again when it was let go.
local isFlying, isRunningStill, aside, up = false, false, 0, 0

local function approach(value, goal, step)
  return value < goal and math.min(goal, value + step) or math.max(goal, value - step)
end

--- The view leads who flies, and the stick turns the view.
local function fly(x, y)
  if steering.isOn then x, y = x * lean, y * lean else x, y = 0, 0 end
  isRunningStill = isRunningStill and y ~= 0
  if isRunningStill then y = 0 end
  local step = ease * Time.DeltaTime
  aside, up = approach(aside, x, step), approach(up, -y, step)
  input:InGameFlyDirectionDrag(aside, up)
end

--- Where he is to go, as a yaw in the world.
local function findCourse(ahead, aim, seconds)
  local change = (aim - (pointed or aim) + 540) % 360 - 180
  pointed, course = aim, math.abs(change) < newWay and course and course + change or nil
  local goal = course or ahead + aim
  local turns, isStuck = narrows.follow(hero, seconds)
  if isStuck then course = nil elseif turns and math.abs(aim) > nearlyAhead then course = goal end
  return course or ahead + aim
end

--- Hears the stick once a frame: how far it is pulled to the right and ahead.
local function steer(x, y)
  steeredAt = Time.FrameCount
  if not hero then return end
  if isFlying then return fly(x, y) end
  local wish, pace
  if steering.isOn and (x ~= 0 or y ~= 0) then
    wish = math.deg(math.atan(x, y))
    pace = keys.isHeld "walk" and walk or math.max(walk, math.min(1, math.sqrt(x * x + y * y)))
  end
  if not wish then narrows.rest() end
  if not wish and steering.pace == 0 then return end

  local seconds = Time.DeltaTime

  local ahead = hero:GetCameraRatationAngle().Y
  local _, _, _, yaw = hero:GetCurrentPositionXYZ()
  if wish then
    local turn = (findCourse(ahead, wish, seconds) - yaw + 540) % 360 - 180
    yaw = yaw + math.max(-agility * seconds, math.min(agility * seconds, turn))
    -- Who turns round can't run meanwhile.
    pace = pace * math.max(firstStep, math.cos(math.rad(turn)))
    steering.pace = approach(math.max(steering.pace, math.min(pace, firstStep)), pace, vigour * seconds)
  else
    steering.pace = approach(steering.pace, 0, brake * seconds)
  end

  local direction = math.rad(yaw - ahead)
  input:InGameNaviMove(steering.pace * math.sin(direction), steering.pace * math.cos(direction))
end

--- Leads by a stick and a pad from now on.
function steering.take(stick, pad)
  stick.actionNavigateChange = steer
  pad.actionClick = function()
    if not steering.isOn then return end
    -- Who still runs out would not set off.
    if hero and not isFlying then steering.halt() end
    input:InGameNaviClick(pad.pos.X, pad.pos.Y)
  end
  pad.actionDragBegin = function() input:InGameCameraDragStart() end
  pad.actionDrag = function(way)
    course = nil
    narrows.rest()
    input:InGameCameraDrag(way.X, way.Y)
  end
  pad.actionDragEnd = function() input:InGameCameraDragEnd() end
  pad.actionZoom = function(way) input:InGameCameraZoom(way) end
end

--- Gives the hero into the player's hand; nil takes him from it.
function steering.lead(entity)
  hero, steering.pace, isFlying = entity, 0, false
end

--- Lets him stand.
function steering.halt()
  steering.pace = 0
  input:InGameNaviMove(0, 0)
end

-- A stick that is hidden or destroyed reports no more, and he would run on.
OnFrame:Add(function()
  if steering.pace ~= 0 and Time.FrameCount > steeredAt + 1 then steering.halt() end
end)

--- Takes him on wings, or back to his feet.
function steering.fly(flies)
  isFlying, isRunningStill, aside, up, steering.pace = flies, true, 0, 0, 0
  input:InGameNaviMove(0, 0)
  input:InGameFlyDirectionDrag(0, 0)
end

return steering
