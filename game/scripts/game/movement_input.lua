-- Movement input. The virtual stick, which the keyboard also moves, steers the hero, and the touch pad turns the camera. The motor itself
-- reacts at once: acceleration, deceleration and turning speed are added here.

local keys = require "core.keys"
local camera_auto_turn = require "game.camera_auto_turn"

local input = KX.FrameworkFacade.inputManager

-- Acceleration and deceleration of the hero, as fractions of full speed per second.
local acceleration, deceleration = 5, 7

-- The hero's initial speed, as a fraction of full speed, so that a key takes effect at once.
local firstStep = 0.35

-- The hero's speed when walking, as a fraction of full speed. A slightly deflected stick doesn't make him slower.
local walkPace = 0.3

-- The hero's turning speed on the ground, in degrees per second.
local turnSpeed = 700

-- In flight: the maximum turning speed by the stick, and its change per second, as fractions of the client's turning speed.
local maxFlightTurn, flightTurnRate = 0.3, 1

local movement_input = {
  --- Whether the player can steer the hero. Not while a panel is open.
  isOn = true,

  --- The hero's current speed when the stick steers him, as a fraction of full speed; otherwise 0.
  pace = 0,

  --- Moves the hero on a path to a position. Set by game/hero.lua.
  startPath = nil,

  --- Raised after a click on the world that the client has handled; with its position in pixels from the bottom left of the window.
  clicked = Event(),
}

-- The client's object of the entity that the player steers; nil for none.
local hero

-- The number of the last frame in which the virtual stick reported its position.
local steeredAt = 0

-- In degrees: the last angle of the stick, and the heading that the hero keeps while the camera turns by itself; nil while he turns with the
-- camera.
local pointed, course

-- While the camera turns by itself, the hero keeps his heading if the stick points more than frontAngle degrees away from straight ahead.
-- This ends when the stick turns by newInputAngle degrees at once.
local frontAngle, newInputAngle = 50, 30

-- Whether the hero flies; whether the virtual stick still points ahead from running; and the current turn to the side and upwards.
local isFlying, isRunningStill, aside, up = false, false, 0, 0

-- The clicked point to which the hero wades or swims; nil for none. No path begins in the water, so he heads straight for the point until he
-- is on land.
local destination

-- The hero's smallest distance to the destination so far, in metres, and the game time at which he reached it.
local nearest, nearestAt

-- Seconds without getting nearer to the destination after which the hero gives up, since something is in his way.
local patience = 1

-- The greatest distance from the hero to the navigation mesh, in metres, at which he can start a path. On land, he is off the mesh when he
-- stands close to a wall. The client itself starts paths from slightly farther away.
local maxMeshDistance = 0.9

local function approach(value, goal, step)
  return value < goal and math.min(goal, value + step) or math.max(goal, value - step)
end

--- Handles the virtual stick in flight, with x and y from -1 to 1: it turns the camera, which the hero follows.
local function fly(x, y)
  if movement_input.isOn then x, y = x * maxFlightTurn, y * maxFlightTurn else x, y = 0, 0 end
  isRunningStill = isRunningStill and y ~= 0
  -- The stick still points ahead from running. It steers up and down only after it has been released.
  if isRunningStill then y = 0 end
  local step = flightTurnRate * Time.DeltaTime
  aside, up = approach(aside, x, step), approach(up, -y, step)
  input:InGameFlyDirectionDrag(aside, up)
end

--- Returns the heading that the hero shall take, in degrees in world space.
--- @param ahead the camera's yaw
--- @param aim the stick's angle: 0 is straight ahead
--- @param seconds the duration of the frame, for the camera's automatic turn
local function findCourse(ahead, aim, seconds)
  local change = (aim - (pointed or aim) + 540) % 360 - 180
  pointed, course = aim, math.abs(change) < newInputAngle and course and course + change or nil
  local goal = course or ahead + aim
  local turns, isStuck = camera_auto_turn.update(hero, seconds)
  if isStuck then course = nil elseif turns and math.abs(aim) > frontAngle then course = goal end
  return course or ahead + aim
end

--- Whether a path to a point can begin at the hero's position. In the water, where there is no navigation mesh, the client finds none, or one
--- that begins on the nearest land.
local function canStartPath(point)
  local path = hero:CalculatePath(point)
  return path ~= nil and Vector3.Distance(path[1], hero:GetClientPos()) < maxMeshDistance
end

--- Returns the deflection of the stick that moves the hero straight to the clicked point. As soon as he is on land, starts a path instead.
local function steerToDestination()
  local point = destination
  local way = point - hero:GetClientPos()
  local distance, isOnLand = math.sqrt(way.X ^ 2 + way.Z ^ 2), canStartPath(point)
  if distance < nearest - 0.1 then nearest, nearestAt = distance, Time.GameTime end
  if isOnLand or distance < 0.5 or Time.GameTime > nearestAt + patience or hero:InDeadState() or not movement_input.isOn then
    movement_input.halt()
    if isOnLand and movement_input.isOn then movement_input.startPath(point) end
    return 0, 0
  end
  -- No heading has to be kept: each frame, the angle below is calculated anew from the camera's yaw.
  course = nil
  local aim = math.atan(way.X, way.Z) - math.rad(hero:GetCameraRatationAngle().Y)
  return math.sin(aim), math.cos(aim)
end

--- Handles the virtual stick once a frame. Takes its deflection to the right and ahead, from -1 to 1.
local function steer(x, y)
  steeredAt = Time.FrameCount
  if not hero then return end
  if isFlying then return fly(x, y) end
  if x ~= 0 or y ~= 0 then destination = nil elseif destination then x, y = steerToDestination() end
  local wish, pace
  if movement_input.isOn and (x ~= 0 or y ~= 0) then
    wish = math.deg(math.atan(x, y))
    pace = keys.isHeld "walk" and walkPace or math.max(walkPace, math.min(1, math.sqrt(x * x + y * y)))
  end
  if not wish then camera_auto_turn.reset() end
  if not wish and movement_input.pace == 0 then return end

  local seconds = Time.DeltaTime

  local ahead = hero:GetCameraRatationAngle().Y
  local _, _, _, yaw = hero:GetCurrentPositionXYZ()
  if wish then
    local turn = (findCourse(ahead, wish, seconds) - yaw + 540) % 360 - 180
    yaw = yaw + math.max(-turnSpeed * seconds, math.min(turnSpeed * seconds, turn))
    -- Slows the hero down during a turn.
    pace = pace * math.max(firstStep, math.cos(math.rad(turn)))
    movement_input.pace = approach(math.max(movement_input.pace, math.min(pace, firstStep)), pace, acceleration * seconds)
  else
    movement_input.pace = approach(movement_input.pace, 0, deceleration * seconds)
  end

  local direction = math.rad(yaw - ahead)
  input:InGameNaviMove(movement_input.pace * math.sin(direction), movement_input.pace * math.cos(direction))
end

--- Handles the input of a virtual stick and a touch pad from now on.
function movement_input.connect(stick, pad)
  stick.actionNavigateChange = steer
  pad.actionClick = function()
    if not movement_input.isOn then return end
    -- A hero who still slows down would ignore the path to the clicked point.
    if hero and not isFlying then movement_input.halt() end
    input:InGameNaviClick(pad.pos.X, pad.pos.Y)
    movement_input.clicked:Run(pad.pos)
  end
  pad.actionDragBegin = function() input:InGameCameraDragStart() end
  pad.actionDrag = function(delta)
    course = nil
    camera_auto_turn.reset()
    input:InGameCameraDrag(delta.X, delta.Y)
  end
  pad.actionDragEnd = function() input:InGameCameraDragEnd() end
  pad.actionZoom = function(delta) input:InGameCameraZoom(delta) end
end

--- Sets the entity that the player steers, by the client's object; nil for none.
function movement_input.setEntity(entity)
  hero, movement_input.pace, isFlying, destination = entity, 0, false, nil
end

--- Called when the player has clicked a point on the ground: moves the hero there if he is in the water. On land, the client finds a path.
function movement_input.headFor(point)
  if isFlying or canStartPath(point) then return end
  destination, nearest, nearestAt = point, math.huge, Time.GameTime
end

--- Stops the hero at once, unless he follows a path.
function movement_input.halt()
  movement_input.pace, destination = 0, nil
  input:InGameNaviMove(0, 0)
end

--- Stops the hero at once, whatever moves him: the stick, a clicked path, or one that begins only after a skill.
function movement_input.stop()
  movement_input.halt()
  if not hero then return end
  hero:StopNavi()
  -- StopNavi doesn't end a clicked path. A lock ends every movement.
  if not hero:NaviAgentActive() then return end
  hero:LockMove(true)
  hero:LockMove(false)
end

-- A hidden or destroyed stick no longer reports its position, and the hero would run on.
OnFrame:Add(function()
  if (movement_input.pace ~= 0 or destination) and Time.FrameCount > steeredAt + 1 then movement_input.halt() end
end)

--- Switches between steering in flight and on the ground.
function movement_input.fly(flies)
  isFlying, isRunningStill, aside, up, movement_input.pace, destination = flies, true, 0, 0, 0, nil
  input:InGameNaviMove(0, 0)
  input:InGameFlyDirectionDrag(0, 0)
end

return movement_input
