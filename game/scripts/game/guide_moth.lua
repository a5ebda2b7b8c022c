-- A moth of light that guides the player. It flies ahead of the hero to the next goal: the first lantern that is still dark, then the door
-- of the watchtower, and in the vaults the boss.

local evening = require "game.evening"
local hero = require "game.hero"
local boss_fight = require "game.boss_fight"
local lanterns = require "game.lanterns"
local evening_config = require "cfg.evening"
local scenes = require "scene.scenes"
local vaults = require "game.vaults"

-- The moth's distance ahead of the hero along the path, and its height above the ground, in metres.
local leadDistance, height = 9, 2

-- Where the path turns more than maxViewAngle degrees away from the camera's direction, the moth waits only bendDistance metres past the
-- bend, so that it stays in view.
local maxViewAngle, bendDistance = 40, 1

-- If the path turns away within startDistance metres from the hero, the moth waits besideDistance metres beside him instead, on the side to
-- which the player has to turn.
local startDistance, besideDistance = 2.5, 2

-- The moth's height above the ground beside the hero, in metres. Any higher, it would seem to be far ahead, since the camera looks down on him.
local besideHeight = 0.5

-- The greatest angle to the camera's direction, in degrees, at which the moth waits beside the hero. Where a wall would hide it there, it waits
-- farther back and at another height, so that the skill bar doesn't hide it.
local maxBesideAngle, backHeight = 130, 1

-- In narrow windows, the moth waits nearer to the hero, at most this far from the middle of the image, as a fraction of its width.
local maxImageOffset = 0.36

-- The angle, in degrees, from which on the path counts as leading backwards. The moth then stays on the side where it is.
local backwardAngle = 140

-- The layer of walls, in which the moth would be invisible.
local walls = 29

-- The hero's distance from the goal, in metres, within which the moth stays at the goal itself.
local goalDistance = 8

-- The moth's minimum speed in m/s, and its speed per metre of distance to its next position. The higher one applies, so that it stays ahead
-- of a rider.
local minSpeed, catchUpRate = 6, 2

-- Seconds for which the moth circles the hero when it has a new goal, and the radius of that circle in metres.
local greetingSeconds, greetingRadius = 2.5, 1.3

-- The radius of the moth's circles around a waypoint, in metres, and the seconds for each circle.
local radius, circleSeconds = 0.55, 3.2

-- The moth's width in metres, and the smallest and the greatest ratio of its width to its distance from the camera. It is scaled to stay
-- between them: visible from afar, and hiding nothing from close by.
local size, minScreenRatio, maxScreenRatio = 0.5, 0.035, 0.14

-- Seconds between two searches for the path along which the moth guides the hero.
local interval = 0.3

local guide_moth = {}

-- The moth's game object and position, the goal and when that was chosen, the waypoint that the moth circles, and the time of the next path
-- search. While the moth waits beside the hero, "side" is 1 for his right and -1 for his left, as seen by the camera; otherwise nil.
local object, at, goal, since, waypoint, nextSearch, side

local findGoal = {
  world = function()
    if evening.isDay() then return end
    if evening.isOpen() then return vaults.gate end
    for _, lantern in ipairs(evening_config.lanterns) do
      if not evening.burning[lantern.id] then return lanterns.lamp(lantern.id) end
    end
  end,
  vaults = boss_fight.lair,
}

local function above(x, y, z, rise)
  return Vector3(x, hero.body.entity:GetMapHeight(x, y, z) + (rise or height), z)
end

--- Whether no wall hides a position near the hero from the camera. Checks some points on the line of sight, each from the hero's position: he
--- himself is in view.
local function isInView(place)
  local entity, from, eye = hero.body.entity, hero.place(), KX.AppFacade.uiManager.worldCamera.Transform.Position
  for i = 2, 4 do
    local point = Vector3.Lerp(eye, place, i / 4)
    if not entity:CheckCanMoveTo(from, Vector3(point.X, from.Y, point.Z), walls) then return false end
  end
  return true
end

--- Returns a position beside the hero, farther back if a wall would hide the moth, as in a corridor.
--- @param view the camera's yaw in degrees
--- @param off the angle from there to the direction in which he has to go
local function waitBeside(from, view, off)
  if not side or math.abs(off) < backwardAngle then side = off < 0 and -1 or 1 end
  local angle = math.min(math.abs(off), maxBesideAngle)
  local function find()
    local heading = math.rad(view + angle * side)
    return Vector3(math.sin(heading) * besideDistance, 0, math.cos(heading) * besideDistance)
  end
  while angle < 165 and not isInView(from + find()) do angle = angle + 15 end
  local aside = find()
  local offset = math.abs(KX.AppFacade.uiManager.worldCamera:WorldToViewportPoint(from + aside).X - 0.5)
  local place = from + aside * math.min(1, maxImageOffset / math.max(offset, 0.01))
  return above(place.X, from.Y, place.Z, angle > maxBesideAngle and backHeight or besideHeight)
end

--- Returns the next position for the moth to wait at: on the path and within the player's view, or at the goal once the hero is near.
local function findWaypoint()
  local start, view = hero.place(), hero.body.entity:GetCameraRatationAngle().Y
  local ground = Vector3(goal.X, hero.body.entity:GetMapHeight(goal.X, goal.Y, goal.Z), goal.Z)
  local from, left = start, leadDistance
  for _, point in ipairs(Vector3.Distance(from, ground) > goalDistance and hero.body.entity:CalculatePath(ground) or { ground }) do
    local length = Vector3.Distance(from, point)
    local off = (math.deg(math.atan(point.X - from.X, point.Z - from.Z)) - view + 540) % 360 - 180
    if length > bendDistance and math.abs(off) > maxViewAngle then
      if Vector3.Distance(start, from) > startDistance then
        left = math.min(left, bendDistance)
      elseif Vector3.Distance(start, point) > startDistance then
        return waitBeside(start, view, off)
      end
    end
    if length > left then
      local place = Vector3.Lerp(from, point, left / length)
      if left == bendDistance and not isInView(place) then place = from end
      side = nil
      return above(place.X, place.Y, place.Z)
    end
    from, left = point, left - length
  end
  side = nil
  return goal.Y > ground.Y + 1 and goal or above(goal.X, goal.Y, goal.Z)
end

local function update(seconds)
  if not hero.body then return end
  local wanted = findGoal[scenes.name]()
  object:SetActive(wanted ~= nil)
  if not wanted then
    goal = nil
    return
  end
  local now = Time.GameTime
  if wanted ~= goal then goal, since, nextSearch = wanted, now, 0 end
  if now > nextSearch then waypoint, nextSearch = findWaypoint(), now + interval end

  local middle, wide = waypoint, radius
  if now < since + greetingSeconds then middle, wide = hero.place() + Vector3(0, height, 0), greetingRadius end
  local angle = now / circleSeconds * 2 * math.pi
  local place = middle + Vector3(math.cos(angle) * wide, 0.2 * math.sin(angle * 1.7), math.sin(angle) * wide)
  at = at or place
  local gap = Vector3.Distance(at, place)
  local step = math.max(minSpeed, gap * catchUpRate) * seconds
  at = step < gap and Vector3.Lerp(at, place, step / gap) or place
  local distance = Vector3.Distance(at, KX.AppFacade.uiManager.worldCamera.Transform.Position)
  local scale = math.max(distance * minScreenRatio, math.min(size, distance * maxScreenRatio)) / size
  object.Transform.Position, object.Transform.LocalScale = at, Vector3(scale, scale, scale)
end

function guide_moth.start()
  scenes.ready:Add(function(name)
    if not findGoal[name] then return end
    object, at, goal = KX.AppFacade.resManager:SpawnGameObject("moth", "effect/prefabs/moth.prefab"), nil, nil
    OnFrame:Add(update)
  end)
  scenes.leaving:Add(function()
    if not object then return end
    OnFrame:Remove(update)
    KX.AppFacade.resManager:DespawnGameObject(object)
    object = nil
  end)
end

return guide_moth
