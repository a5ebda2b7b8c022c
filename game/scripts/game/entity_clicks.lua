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

-- An entity within this distance from the line between the camera and the hero fades out, in metres. Clicks on it apply to what is behind it.
local sightRadius = 0.7

-- The distance that an entity has to move until the hero looks for a new path to it, in metres.
local maxShift = 0.5

-- The table of the entity that the hero walks up to, and its position when he last looked for a path; nil for none.
local goal, goalPlace

-- Whether the last click was one on an entity, and the point on the ground that it has hit instead; nil for none.
local isOnEntity, ground = false, nil

-- Whether the current click has first hit the hero himself.
local isBehindHero = false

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
  goal, goalPlace, interactions.clicked = body, body.entity:GetClientPos(), body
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

--- Whether an entity is between the camera and the hero.
local function blocksView(body)
  local eye, at, place = KX.AppFacade.uiManager.worldCamera.Transform.Position, hero.place(), body.entity:GetClientPos()
  local x, z, distance = at.X - eye.X, at.Z - eye.Z, flatDistance(at, eye)
  local ahead = ((place.X - eye.X) * x + (place.Z - eye.Z) * z) / distance
  return ahead < distance and math.abs((place.X - eye.X) * z - (place.Z - eye.Z) * x) / distance < sightRadius
end

--- Handles a click on an entity, by its id. Returns false if a click has no effect on it. A second click on the target leads the hero to it.
local function select(id)
  if loot.fetch(id) then return true end
  local body = actor.all[id]
  body = body and body.rider or body
  isBehindHero = isBehindHero or body == hero.body
  if not body or body == hero.body or body.kind and body.isDown then return false end
  -- Ignores a person whom the hero hides, or who has faded out in front of him.
  if not body.kind and (isBehindHero or blocksView(body)) then return false end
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
  isOnEntity, isBehindHero, ground = false, false, nil
  if not object then return end
  goal = nil
  if object ~= interactions.partner then
    interactions.clicked = object
    return walkTo(object.place, gap)
  end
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
  goal, interactions.clicked, ground = nil, nil, Vector3(x, y, z)
end

function entity_clicks.start()
  OnFrame:Add(update)
  movement_input.clicked:Add(onClick)
end

return entity_clicks
