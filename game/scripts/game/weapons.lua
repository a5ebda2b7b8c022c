-- Draws and sheathes the players' weapons: drawn near creatures, sheathed after a while without any. Each client does that for all players
-- that it shows.

local actor = require "game.actor"
local fight = require "game.fight"

-- The distance to a creature within which a weapon is drawn, in metres, and the seconds without a creature near after which it is sheathed.
local drawDistance, sheatheDelay = 11, 8

-- Seconds until the weapon changes its attachment point in the animations of drawing and sheathing. Not an animation event, since a hit can
-- interrupt the animation.
local drawTime, sheatheTime = 0.35, 0.5

-- Seconds between two checks for creatures near the players.
local interval = 0.25

local weapons = {}

-- When each drawn weapon may be sheathed, by the table of its entity; nil for a sheathed one.
local drawnUntil = {}

local nextCheck = 0

local function hold(body, isHeld)
  body.entity:ChangeEquipState(0, isHeld)
end

--- Plays the animation of drawing or sheathing a weapon. After the given seconds, moves the weapon to the hand or the back, unless it has
--- been drawn or sheathed again meanwhile.
local function changeGrip(body, gesture, seconds, isHeld)
  body.entity:SetAnimTrigger(gesture, true)
  body.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(seconds))
    if body.entity and (drawnUntil[body] ~= nil) == isHeld then hold(body, isHeld) end
  end)
end

--- Whether an entity can hold a weapon now: on foot, not defeated and not swimming.
local function isFree(body)
  return body.gait == "ON_FOOT" and not body.isDown and not body.entity.isSwimming
end

local function isThreatened(body)
  local at = body.entity:GetClientPos()
  for _, other in pairs(actor.all) do
    if other.kind and not other.isDown and Vector3.Distance(at, other.entity:GetClientPos()) < drawDistance then return true end
  end
  return fight.findSwarmMember(drawDistance, at) ~= nil
end

local function check()
  if Time.RealTime < nextCheck then return end
  nextCheck = Time.RealTime + interval
  local now = Time.GameTime
  for _, body in pairs(actor.all) do
    if body.weaponsInfo and body.health then
      if not isFree(body) then
        if drawnUntil[body] then
          drawnUntil[body] = nil
          hold(body, false)
        end
      elseif isThreatened(body) then
        if not drawnUntil[body] then changeGrip(body, "draw", drawTime, true) end
        drawnUntil[body] = now + sheatheDelay
      elseif drawnUntil[body] and now > drawnUntil[body] then
        drawnUntil[body] = nil
        changeGrip(body, "sheathe", sheatheTime, false)
      end
    end
  end
end

function weapons.start()
  -- Using a skill draws the weapon at once.
  fight.castStarting:Add(function(body)
    if not body.weaponsInfo then return end
    if not drawnUntil[body] then hold(body, true) end
    drawnUntil[body] = Time.GameTime + sheatheDelay
  end)
  actor.despawning:Add(function(body) drawnUntil[body] = nil end)
  OnFrame:Add(check)
end

return weapons
