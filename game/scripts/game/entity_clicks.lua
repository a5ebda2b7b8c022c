-- Clicks on entities. A creature becomes the target, an item is picked up, and the hero walks up to everybody else: there, a prompt offers to
-- talk, to ride or to help, which another click on the entity does, too.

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

-- The entity's table that the hero walks up to, and its position when he last looked for a path; nil for none.
local goal, goalPlace

local entity_clicks = {}

--- Lets the hero walk up to an entity, or stop if he has reached it.
local function approach(body)
  local at, place = hero.place(), body.entity:GetClientPos()
  local distance, kept = Vector3.Distance(at, place), body.kind and creatureGap or gap
  goal, goalPlace = body, place
  if distance > kept then hero.goTo(Vector3.Lerp(place, at, kept / distance)) else movement_input.stop() end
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

-- ---- Called by the client. After the answer false, it handles the click as one on what is behind ----

function hero.Hero:clickLockTarget(id)
  return select(math.tointeger(id))
end

function hero.Hero:clickMutiple(ids)
  for _, id in ipairs(ids) do
    if select(math.tointeger(id)) then return true end
  end
  return false
end

function hero.Hero:clickMove()
  goal = nil
end

function entity_clicks.start()
  OnFrame:Add(update)
end

return entity_clicks
