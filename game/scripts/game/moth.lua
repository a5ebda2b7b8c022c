-- A moth of light that knows the way. It flies ahead of the hero: to the first lantern that is still dark, when enough of them burn to the
-- door of the tower, and below it to the keeper.

local evening = require "game.evening"
local hero = require "game.hero"
local keeper = require "game.keeper"
local lanterns = require "game.lanterns"
local numbers = require "cfg.evening"
local scenes = require "scene.scenes"
local sky = require "game.sky"
local vaults = require "game.vaults"

-- How far ahead it waits on the way, and how high above the ground, in metres.
local ahead, height = 9, 2

-- Where the way turns so far from where one looks, in degrees, it waits so near to the bend, in metres: beyond it nobody would see it.
local askew, peek = 40, 1

-- This near to its goal, in metres, it stays there: then it is the goal that one looks for.
local there = 8

-- How fast it flies, in metres a second, and how much of what it lacks it makes good in one, for whoever rides.
local pace, haste = 6, 2

-- So long it flies around the hero before it leads him on, in seconds, and so near to him.
local greeting, near = 2.5, 1.3

-- How far it keeps from what it circles, in metres, and how long a round takes, in seconds.
local radius, round = 0.55, 3.2

-- From afar it is drawn larger, so that one sees it as a star, and right before the eye smaller, so that it hides nothing: it spans
-- at least and at most so much of its distance, in metres for its own size.
local size, least, most = 0.5, 0.035, 0.14

-- Between these hours nobody needs it above.
local morning, dusk = 5, 17

-- Seconds between two looks for the way.
local interval = 0.3

local moth = {}

-- Its object and where that is, where it leads to and since when, where it waits now, and when it looks for the way again.
local object, at, goal, since, spot, next

local findGoal = {
  world = function()
    local hour = sky.hour()
    if hour > morning and hour < dusk then return end
    if evening.isOpen() then return vaults.gate end
    for _, lantern in ipairs(numbers.lanterns) do
      if not evening.burning[lantern.id] then return lanterns.lamp(lantern.id) end
    end
  end,
  vaults = keeper.lair,
}

local function above(x, y, z)
  return Vector3(x, hero.body.entity:GetMapHeight(x, y, z) + height, z)
end

--- So far along the way as the player sees it, or at its end.
local function findSpot()
  local from, view = hero.place(), hero.body.entity:GetCameraRatationAngle().Y
  local ground = Vector3(goal.X, hero.body.entity:GetMapHeight(goal.X, goal.Y, goal.Z), goal.Z)
  local left = ahead
  for _, corner in ipairs(Vector3.Distance(from, ground) > there and hero.body.entity:CalculatePath(ground) or {}) do
    local length = Vector3.Distance(from, corner)
    local off = (math.deg(math.atan(corner.X - from.X, corner.Z - from.Z)) - view + 540) % 360 - 180
    if length > peek and math.abs(off) > askew then left = math.min(left, peek) end
    if length > left then
      local place = Vector3.Lerp(from, corner, left / length)
      return above(place.X, place.Y, place.Z)
    end
    from, left = corner, left - length
  end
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
  if wanted ~= goal then goal, since, next = wanted, now, 0 end
  if now > next then spot, next = findSpot(), now + interval end

  local middle, wide = spot, radius
  if now < since + greeting then middle, wide = hero.place() + Vector3(0, height, 0), near end
  local angle = now / round * 2 * math.pi
  local place = middle + Vector3(math.cos(angle) * wide, 0.2 * math.sin(angle * 1.7), math.sin(angle) * wide)
  at = at or place
  local gap = Vector3.Distance(at, place)
  local step = math.max(pace, gap * haste) * seconds
  at = step < gap and Vector3.Lerp(at, place, step / gap) or place
  local distance = Vector3.Distance(at, KX.AppFacade.uiManager.worldCamera.Transform.Position)
  local scale = math.max(distance * least, math.min(size, distance * most)) / size
  object.Transform.Position, object.Transform.LocalScale = at, Vector3(scale, scale, scale)
end

function moth.start()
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

return moth
