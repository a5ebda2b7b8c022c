-- Blades come out when a foe is near, and go back when all is quiet. Each game sees to it for everybody whom it shows.

local actor = require "game.actor"
local fight = require "game.fight"

-- A foe so near is one to draw for, in metres, and after so many quiet seconds the blade goes back.
local near, quiet = 11, 8

-- When the hand has the blade, and when the back has it again, in seconds. A blow can stop the hand on its way, so nobody relies on that.
local draws, sheathes = 0.35, 0.5

-- Seconds between two looks.
local interval = 0.25

local weapons = {}

-- Until when each one who has drawn keeps his blade in the hand.
local drawn = {}

local next = 0

local function hold(body, isHeld)
  body.entity:ChangeEquipState(0, isHeld)
end

--- Moves the blade with a gesture, unless something else has become of it meanwhile.
local function reach(body, gesture, seconds, isHeld)
  body.entity:SetAnimTrigger(gesture, true)
  body.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(seconds))
    if body.entity and (drawn[body] ~= nil) == isHeld then hold(body, isHeld) end
  end)
end

--- Whether somebody has his hands free for a blade.
local function isFree(body)
  return body.gait == "ON_FOOT" and not body.isDown and not body.entity.isSwimming
end

local function isThreatened(body)
  local at = body.entity:GetClientPos()
  for _, other in pairs(actor.all) do
    if other.kind and not other.isDown and Vector3.Distance(at, other.entity:GetClientPos()) < near then return true end
  end
  return fight.findOther(near, at) ~= nil
end

local function look()
  if Time.RealTime < next then return end
  next = Time.RealTime + interval
  local now = Time.GameTime
  for _, body in pairs(actor.all) do
    if body.weaponsInfo and body.health then
      if not isFree(body) then
        if drawn[body] then
          drawn[body] = nil
          hold(body, false)
        end
      elseif isThreatened(body) then
        if not drawn[body] then reach(body, "draw", draws, true) end
        drawn[body] = now + quiet
      elseif drawn[body] and now > drawn[body] then
        drawn[body] = nil
        reach(body, "sheathe", sheathes, false)
      end
    end
  end
end

function weapons.start()
  -- Whoever strikes first has it in his hand at once.
  fight.begins:Add(function(body)
    if not body.weaponsInfo then return end
    if not drawn[body] then hold(body, true) end
    drawn[body] = Time.GameTime + quiet
  end)
  actor.left:Add(function(body) drawn[body] = nil end)
  OnFrame:Add(look)
end

return weapons
