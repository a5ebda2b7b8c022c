-- Dropped items: the loot of creatures and what players have laid down. They stay on the ground until a player who may take them comes
-- near, or until the server removes them.

local actor = require "game.actor"
local fight = require "game.fight"
local hero = require "game.hero"
local combat_config = require "game.combat_config"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"

local manager = KX.AppFacade.dropItemManager

-- The number added to an item's id for the id of its model.
local modelOffset = 410

-- The distance at which the hero picks up an item, in metres.
local pickUpDistance = 1.9

-- The radius in which a click or a touch counts as one on the item, in metres.
local clickRadius = 0.5

-- The height above the ground, in metres, from which on a player who lays down an item is on a roof. Less may be a slope.
local minRoofHeight = 2

-- Values of "showType": the item lies in its place from the start, or flies there.
local appearsLying, appearsFlying = 0, 1

local loot = {
  --- Raised when the hero gets items: picked up, or shown by loot.give; with their entry in combat_config.items and the count.
  pickedUp = Event(),
}

-- The dropped items by id: kind and count, game object, whether the item has landed, whether the hero is near, and whether he has just laid
-- it down himself.
local drops = {}

--- Returns the position from which a dropped item seems to come: that of a defeated creature within 2 m, or nil.
local function source(place)
  for _, body in pairs(actor.all) do
    if body.kind and body.isDown then
      local at = body.entity:GetClientPos()
      if (at.X - place.x) ^ 2 + (at.Z - place.z) ^ 2 < 4 then return at end
    end
  end
end

-- The id of the last item that only this client shows; these ids are negative.
local lastGivenId = 0

--- Shows a dropped item at a position, to which it flies if "from" isn't nil.
--- @param isAbove whether the item lies on the first surface below the position
local function show(id, thing, from, lands, isAbove)
  drops[id] = thing
  thing.object = manager:CreateDropItem {
    gbId = tostring(id), modelRoute = 2, modelId = tostring(modelOffset + thing.kind.id), quality = thing.kind.rarity, radius = clickRadius, height = clickRadius * 2,
    showType = from and appearsFlying or appearsLying, startPosition = from or lands, isFixedEnd = not isAbove, endPosition = not isAbove and lands or nil,
    modelPosition = Vector3(0, 0.12, 0), scale = Vector3(1.6, 1.6, 1.6),
  }
end

--- Shows an item that a player has laid down high above the ground: on the roof where he stood, which the height map lacks. Otherwise, it would
--- be inside the building.
--- @param place the position from the server: 1 m in front of the player, with his height and yaw
--- @param ground the position on the ground, for items laid down while flying over water
local function showOnRoof(id, thing, place, ground)
  local yaw = math.rad(place.yaw)
  local above = Vector3(place.x - math.sin(yaw), place.y + 1, place.z - math.cos(yaw))
  show(id, thing, nil, above, true)
  if thing.object.Position.Y == above.Y then thing.object.Position = ground end
end

local function add(message)
  if drops[message.drop] then return end
  local place, kind = message.place, combat_config.items[message.item]
  local ground = Vector3(place.x, hero.body.entity:GetMapHeight(place.x, place.y, place.z), place.z)
  local thing = { kind = kind, count = message.count, isLeft = message.laid_by == hero.body.id }
  if message.laid_by > 0 and place.y - ground.Y > minRoofHeight then return showOnRoof(message.drop, thing, place, ground) end
  show(message.drop, thing, source(place), ground)
end

--- Shows an item that flies from a position, such as that of a chest, to the hero. He already has it in his inventory.
function loot.give(kind, from)
  lastGivenId = lastGivenId - 1
  show(lastGivenId, { kind = kind, count = 1, isOwn = true }, from, Vector3.Lerp(from, hero.place(), 0.6))
end

local function remove(id)
  local thing = drops[id]
  drops[id] = nil
  if thing and alive(thing.object) then manager:DestroyDropItem(thing.object) end
end

local onTake

--- Takes a dropped item that has landed, if the hero is near, isn't defeated and hasn't just laid it down. An item of loot.give is his
--- already, and is always taken.
local function tryPickUp(id)
  local thing = drops[id]
  if thing and thing.rests and thing.isOwn then return onTake { drop = id, character = hero.body.id } end
  if thing and thing.rests and thing.isNear and not thing.isLeft and not hero.body.isDown then server.send("Take", { drop = id }) end
end

--- Lets an item fly to the player who has taken it. If that is the hero, raises pickedUp.
function onTake(message)
  local thing, by = drops[message.drop], actor.all[message.character]
  if not thing then return end
  if not by or not alive(thing.object) then return remove(message.drop) end
  drops[message.drop] = nil
  local view, light = thing.object:GetComponent(KX.Game.DropItemView), ("eff_wupin_fly_%02d"):format(thing.kind.rarity)
  view.followFx = manager:InitDropPart(light, "effect/scene/" .. light .. ".prefab", thing.object, false)
  view.target = by.entity.positionAgent
  view:PickUp()
  if by ~= hero.body then return end
  loot.pickedUp:Run(thing.kind, thing.count)
end

--- Updates which items the hero is near, and takes those that he has come near to.
local function update()
  if not hero.body then return end
  local at = hero.place()
  for id, thing in pairs(drops) do
    local isNear = alive(thing.object) and Vector3.Distance(at, thing.object.Position) < pickUpDistance
    if isNear ~= thing.isNear then
      thing.isNear, thing.isLeft = isNear, thing.isLeft and isNear
      tryPickUp(id)
    end
  end
end

--- Lets the hero take an item, also one that he has just laid down, and go there first if necessary. Returns false if there is no such item.
function loot.fetch(id)
  local thing = drops[id]
  if not thing or not alive(thing.object) then return false end
  thing.isLeft = false
  if thing.isNear then tryPickUp(id) else hero.goTo(thing.object.Position) end
  return true
end

local function clear()
  for id in pairs(drops) do remove(id) end
end

function loot.start()
  session.entered:Add(clear)
  scenes.leaving:Add(clear)
  session.on("Drop", add)
  session.on("Take", onTake)
  manager.OnItemPickAvailable = function(id)
    id = math.tointeger(id)
    if drops[id] then drops[id].rests = true end
    tryPickUp(id)
  end
  OnFrame:Add(update)
  fight.revived:Add(function(body)
    if body ~= hero.body then return end
    for id in pairs(drops) do tryPickUp(id) end
  end)
end

return loot
