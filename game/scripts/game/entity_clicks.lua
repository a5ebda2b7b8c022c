-- Clicks on entities and objects. A creature becomes the target, an item is picked up, and the hero walks up to everything else, such as people
-- and lanterns: there, a prompt offers to talk, to ride, to help or to light it, which another click does, too.

local actor = require "game.actor"
local fight = require "game.fight"
local hero = require "game.hero"
local interactions = require "game.interactions"
local loot = require "game.loot"
local movement_input = require "game.movement_input"
local target = require "game.target"

-- How close the hero goes to a creature and to other entities, in metres. A creature is in the range of every skill then.
local creatureGap, gap = 2.4, 1.4

-- The distance that an entity has to move until the hero looks for a new path to it, in metres.
local maxShift = 0.5

-- The table of the entity that the hero walks up to, and its position when he last looked for a path; nil for none.
local goal, goalPlace

-- Whether the last click was one on an entity, and the point on the ground that it has hit instead; nil for none.
local isOnEntity, ground = false, nil

local entity_clicks = {}

local function flatDistance(a, b)
  return math.sqrt((a.X - b.X) ^ 2 + (a.Z - b.Z) ^ 2)
end

--- Lets the hero walk to a position until he is "kept" metres away from it, or stop if he already is.
local function walkTo(place, kept)
  local at = hero.place()
  local distance = Vector3.Distance(at, place)
  if distance > kept then hero.goTo(Vector3.Lerp(place, at, kept / distance)) else movement_input.stop() end
end

--- Lets the hero walk up to an entity, or stop if he has reached it.
local function approach(body)
  goal, goalPlace = body, body.entity:GetClientPos()
  walkTo(goalPlace, body.kind and creatureGap or gap)
end

--- Follows an entity that walks on, until the hero has reached it or does something else.
local function update()
  if not goal then return end
  if not goal.entity or not hero.body or not hero.body.entity:NaviAgentActive() then
    goal = nil
  elseif Vector3.Distance(goal.entity:GetClientPos(), goalPlace) > maxShift then
    approach(goal)
  end
end

--- Handles a click on an entity, by its id. Returns false if a click has no effect on it. A second click on the target leads the hero to it.
local function select(id)
  if loot.fetch(id) then return true end
  local body = actor.all[id]
  body = body and body.rider or body
  if not body or body == hero.body or body.kind and body.isDown then return false end
  if body.kind and not (body == target.body and fight.isTargetSelected) then
    target.select(body)
  elseif body == interactions.partner then
    interactions.perform()
  else
    approach(body)
  end
  return true
end

--- Returns the object nearest to the camera at a clicked point of the window, or nil. Ignores objects behind the clicked ground.
local function findObject(point)
  local camera = KX.AppFacade.uiManager.worldCamera
  local eye, found, nearest = camera.Transform.Position, nil, ground and flatDistance(camera.Transform.Position, ground) or math.huge
  for object in interactions.objects() do
    local foot, top = camera:WorldToScreenPoint(object.place), camera:WorldToScreenPoint(object.top)
    local distance = flatDistance(eye, object.place) - object.radius
    if foot.Z > 0 and top.Z > 0 and distance < nearest then
      local radius = camera:WorldToScreenPoint(object.top + camera.Transform.Right * object.radius).X - top.X
      local x, y = top.X - foot.X, top.Y - foot.Y
      local share = math.max(0, math.min(1, ((point.X - foot.X) * x + (point.Y - foot.Y) * y) / (x * x + y * y)))
      if (foot.X + x * share - point.X) ^ 2 + (foot.Y + y * share - point.Y) ^ 2 < radius ^ 2 then found, nearest = object, distance end
    end
  end
  return found
end

--- Handles a click on an object that isn't an entity: lets the hero walk up to it, or perform the interaction with it.
local function onClick(point)
  local object = not isOnEntity and hero.body and hero.body.gait ~= "FLYING" and not hero.body.isDown and findObject(point)
  isOnEntity, ground = false, nil
  if not object then return end
  goal = nil
  if object ~= interactions.partner then return walkTo(object.place, gap) end
  movement_input.stop()
  interactions.perform()
end

-- ---- Called by the client. If they return false, the click applies to what is behind the entity ----

function hero.Hero:clickLockTarget(id)
  isOnEntity = select(math.tointeger(id))
  return isOnEntity
end

function hero.Hero:clickMutiple(ids)
  for _, id in ipairs(ids) do
    isOnEntity = select(math.tointeger(id))
    if isOnEntity then return true end
  end
  return false
end

function hero.Hero:clickMove(x, y, z)
  goal, ground = nil, Vector3(x, y, z)
end

function entity_clicks.start()
  OnFrame:Add(update)
  movement_input.clicked:Add(onClick)
end

return entity_clicks
