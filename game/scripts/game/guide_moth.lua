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

-- The moth doesn't fly past a sharp bend: its distance from the hero is at least this fraction of the path's length up to it.
local minStraightness = 0.7

-- If the player sees no point of the path that is at least startDistance metres ahead, the moth waits beside the hero, on the side to which the
-- player has to turn: besideDistance metres away and besideHeight above the ground, or as near to that as he can see it. Any higher, it would
-- seem to be far ahead, since the camera looks down on him.
local startDistance, besideDistance, besideHeight = 2.5, 2, 0.5

-- The part of the image that the interface leaves free for the moth, as fractions of the width from the middle, and of the height from below.
local maxImageOffset, minImageHeight, maxImageHeight = 0.28, 0.22, 0.85

-- The moth's minimum distance from the hero in the image while it waits beside him, as a fraction of the width.
local minSideOffset = 0.1

-- Seconds for which the moth stays where it is, as long as the player sees it there, after the rest of the path has disappeared from view. That
-- may be only for a moment.
local patience = 0.8

-- The hero's distance from the goal, in metres, within which the moth stays at the goal itself.
local goalDistance = 8

-- The moth's minimum speed in m/s, and its speed per metre of distance to its next position. The higher one applies, so that it stays ahead
-- of a rider.
local minSpeed, catchUpRate = 6, 4

-- Seconds for which the moth circles the hero when it has a new goal, and the radius of that circle in metres.
local greetingSeconds, greetingRadius = 2.5, 1.3

-- The radius of the moth's circles around a waypoint, in metres, and the seconds for each circle.
local radius, circleSeconds = 0.5, 3.2

-- The moth's width in metres, and the smallest and the greatest ratio of its width to its distance from the camera. It is scaled to stay
-- between them: visible from afar, and hiding nothing from close by.
local size, minScreenRatio, maxScreenRatio = 0.5, 0.035, 0.14

-- Seconds between two searches for the path along which the moth guides the hero.
local interval = 0.15

local guide_moth = {}

-- The moth's game object and position, the goal and when that was chosen, the waypoint that the moth circles, and the time of the next path
-- search. While the moth waits beside the hero, "side" is 1 for his right and -1 for his left, as seen by the camera; otherwise nil. "lostAt" is
-- when the path ahead disappeared from view; nil while the player sees it.
local object, at, goal, since, waypoint, nextSearch, side, lostAt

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

local function above(x, y, z)
  return Vector3(x, hero.body.entity:GetMapHeight(x, y, z) + height, z)
end

--- Returns the moth's scale at a position.
local function findScale(place)
  local distance = Vector3.Distance(place, KX.AppFacade.uiManager.worldCamera.Transform.Position)
  return math.max(distance * minScreenRatio, math.min(size, distance * maxScreenRatio)) / size
end

--- Returns the radius of the moth's circle around a position: smaller near the camera.
local function findRadius(place) return radius * math.min(1, findScale(place)) end

--- Returns a position in the image, if the player can see the moth circle there: neither outside of the image nor behind a wall or the interface.
local function findInImage(place)
  local point = KX.AppFacade.uiManager.worldCamera:WorldToViewportPoint(place)
  if math.abs(point.X - 0.5) > maxImageOffset or point.Y < minImageHeight or point.Y > maxImageHeight then return end
  local wide, shown = findRadius(place), 0
  for quarter = 0, 3 do
    local angle = quarter * math.pi / 2
    if hero.body.entity:IsInCameraView(place + Vector3(math.cos(angle) * wide, 0, math.sin(angle) * wide)) then shown = shown + 1 end
  end
  -- The edge of a wall may hide a part of the circle.
  return shown > 2 and point or nil
end

--- Returns the position on one side of the image that is nearest to the ideal one beside the hero, among those that the player can see.
--- @param from the hero's position
--- @param next the next point on his path
--- @param body his position in the image
local function waitBeside(from, next, body)
  local camera = KX.AppFacade.uiManager.worldCamera
  local heading = math.atan(next.X - from.X, next.Z - from.Z)
  local aside = math.sin(heading - math.rad(hero.body.entity:GetCameraRatationAngle().Y))
  -- If the path leads straight ahead or back, the moth stays on the side where it is.
  if not side or aside * side < -0.5 then side = aside < 0 and -1 or 1 end
  -- Against a wall, the camera can be so close that the hero himself isn't in view.
  local middle = body.Z > 1 and body.X or 0.5

  local ideal = from + Vector3(math.sin(heading) * besideDistance, besideHeight, math.cos(heading) * besideDistance)
  local best, gap = ideal, math.huge
  local function try(place)
    local new = Vector3.Distance(place, ideal)
    local point = new < gap and findInImage(place)
    if point and (point.X - middle) * side >= minSideOffset then best, gap = place, new end
  end
  try(ideal)
  if gap == 0 then return ideal end
  for offset = minSideOffset + 0.01, maxImageOffset + math.abs(middle - 0.5), 0.05 do
    for rise = minImageHeight + 0.01, maxImageHeight, 0.1 do
      for depth = 1, 8, 0.5 do try(camera:ViewportToWorldPoint(Vector3(middle + offset * side, rise, depth))) end
    end
  end
  return best
end

--- Returns the point of a path at a distance from its start, or its end if it is shorter.
local function follow(path, from, distance)
  for _, point in ipairs(path) do
    local length = Vector3.Distance(from, point)
    if length > distance then return Vector3.Lerp(from, point, distance / length) end
    from, distance = point, distance - length
  end
  return from
end

--- Returns the next position for the moth to wait at: the goal if it is near and in view, or else the farthest point of the path that the player
--- sees. If he sees none, a position beside the hero.
local function findWaypoint()
  local start, entity = hero.place(), hero.body.entity
  local body = KX.AppFacade.uiManager.worldCamera:WorldToViewportPoint(start + Vector3(0, 1, 0))
  -- Nearer to the camera than the hero, the moth would seem to be ahead of him.
  local function isShown(place)
    local point = findInImage(place)
    return point and point.Z > body.Z
  end

  local ground = Vector3(goal.X, entity:GetMapHeight(goal.X, goal.Y, goal.Z), goal.Z)
  local path = entity:CalculatePath(ground) or { ground }
  if Vector3.Distance(start, ground) < goalDistance then
    local place = goal.Y > ground.Y + 1 and goal or above(goal.X, goal.Y, goal.Z)
    if findInImage(place) then
      side, lostAt = nil, nil
      return place
    end
  end
  local found
  for distance = startDistance, leadDistance, 0.5 do
    local point = follow(path, start, distance)
    if Vector3.Distance(start, point) < distance * minStraightness then break end
    local place = above(point.X, point.Y, point.Z)
    if isShown(place) then found = place end
  end
  if found then
    side, lostAt = nil, nil
    return found
  end
  lostAt = lostAt or Time.GameTime
  if waypoint and not side and Time.GameTime < lostAt + patience and entity:IsInCameraView(waypoint) then return waypoint end
  return waitBeside(start, follow(path, start, startDistance), body)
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
  if wanted ~= goal then goal, since, waypoint, nextSearch = wanted, now, nil, 0 end
  if now > nextSearch then waypoint, nextSearch = findWaypoint(), now + interval end

  local middle, wide = waypoint, findRadius(waypoint)
  if now < since + greetingSeconds then middle, wide = hero.place() + Vector3(0, height, 0), greetingRadius end
  local angle = now / circleSeconds * 2 * math.pi
  local place = middle + Vector3(math.cos(angle) * wide, 0.2 * math.sin(angle * 1.7), math.sin(angle) * wide)
  at = at or place
  local gap = Vector3.Distance(at, place)
  local step = math.max(minSpeed, gap * catchUpRate) * seconds
  at = step < gap and Vector3.Lerp(at, place, step / gap) or place
  local scale = findScale(at)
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
