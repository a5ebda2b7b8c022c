-- From the hand to the hero: keys become a stick, the mouse a tap or a drag. The motor follows the stick at once, so the stick
-- has the weight: he gets going, turns and comes to a stand.

local input = KX.FrameworkFacade.inputManager
local left, right = MouseButton.Left, MouseButton.Right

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

-- Pixels that a pressed pointer may stray before it drags.
local threshold = 8

local steering = {
  --- Whether the player leads the hero. Nobody walks off while a panel is open.
  isOn = true,

  --- How fast he shall go, as a share of his full speed.
  pace = 0,
}

-- Whom the hand leads.
local hero

-- Whether he is on wings, and how far he leans aside and up. The key with which he ran counts again when it was let go.
local isFlying, isRunningStill, aside, up = false, false, 0, 0

--- Where the keys point, clockwise from ahead in degrees, and how fast; nothing without a key.
local function readKeys()
  if not steering.isOn then return end
  local x, y = Keyboard.Horizontal, Keyboard.Vertical
  if x == 0 and y == 0 then return end
  local isWalking = Keyboard.IsHeld(Key.LeftShift) or Keyboard.IsHeld(Key.RightShift)
  return math.deg(math.atan(x, y)), isWalking and walk or 1
end

local function approach(value, goal, step)
  return value < goal and math.min(goal, value + step) or math.max(goal, value - step)
end

local function steer(seconds)
  local wish, pace = readKeys()
  if not wish and steering.pace == 0 then return end

  local ahead = hero:GetCameraRatationAngle().Y
  local _, _, _, yaw = hero:GetCurrentPositionXYZ()
  if wish then
    local turn = (ahead + wish - yaw + 540) % 360 - 180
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

--- The view leads who flies, and the keys turn the view.
local function flyOn(seconds)
  local x, y = 0, 0
  if steering.isOn then x, y = Keyboard.Horizontal * lean, Keyboard.Vertical * lean end
  isRunningStill = isRunningStill and y ~= 0
  if isRunningStill then y = 0 end
  aside, up = approach(aside, x, ease * seconds), approach(up, -y, ease * seconds)
  input:InGameFlyDirectionDrag(aside, up)
end

-- The button that went down over the world, where that was, and whether it drags.
local button, start, isDragging

local function point()
  if button then
    if not isDragging and Vector2.Distance(Mouse.Position, start) > threshold then
      isDragging = true
      input:InGameCameraDragStart()
    end
    if isDragging then
      local way = Mouse.Delta
      input:InGameCameraDrag(way.X, way.Y)
    end
    if Mouse.IsHeld(button) then return end
    if isDragging then
      input:InGameCameraDragEnd()
    elseif button == left and steering.isOn then
      input:InGameNaviClick(start.X, start.Y)
    end
    button = nil
    return
  end

  local pressed = Mouse.WasPressed(left) and left or Mouse.WasPressed(right) and right
  local notches = Mouse.Wheel.Y
  if not pressed and notches == 0 or EventSystem.Current:IsOverElement() then return end
  if notches ~= 0 then input:InGameCameraZoom(-notches) end
  if pressed then button, start, isDragging = pressed, Mouse.Position, false end
end

local function update(seconds)
  if isFlying then flyOn(seconds) else steer(seconds) end
  point()
end

--- Gives the hero into the player's hand; nil takes him from it.
function steering.lead(entity)
  hero, steering.pace, button, isFlying = entity, 0, nil, false
  OnFrame:Remove(update)
  if hero then OnFrame:Add(update) end
end

--- Takes him on wings, or back to his feet.
function steering.fly(flies)
  isFlying, isRunningStill, aside, up, steering.pace = flies, true, 0, 0, 0
  input:InGameNaviMove(0, 0)
  input:InGameFlyDirectionDrag(0, 0)
end

return steering
