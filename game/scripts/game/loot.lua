-- What fallen creatures and other players leave: it lies there until somebody comes by who may have it.

local actor = require "game.actor"
local fight = require "game.fight"
local hero = require "game.hero"
local numbers = require "game.numbers"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"

local manager = KX.AppFacade.dropItemManager

-- The models of loot have the numbers after this one.
local models = 410

-- How near the hero has to come, in metres.
local near = 1.6

-- How it comes into the world.
local lies, flies = 0, 1

local loot = {
  --- The hero has taken something; with what it is, and how many.
  found = Event(),
}

-- What lies there, by its number: what it is and how many, its object, whether it has come to rest, whether the hero stands at it, and
-- whether he has just laid it down himself.
local lying = {}

--- Where it falls from: whoever lies there and has just left it.
local function source(place)
  for _, body in pairs(actor.all) do
    if body.kind and body.isDown then
      local at = body.entity:GetClientPos()
      if (at.X - place.x) ^ 2 + (at.Z - place.z) ^ 2 < 4 then return at end
    end
  end
end

-- Things that are the hero's already have numbers of their own, below 0.
local given = 0

local function show(id, thing, from, lands)
  lying[id] = thing
  thing.object = manager:CreateDropItem {
    gbId = tostring(id), modelRoute = 2, modelId = tostring(models + thing.kind.id), quality = thing.kind.worth, radius = near, height = near * 2,
    showType = from and flies or lies, startPosition = from or lands, isFixedEnd = true, endPosition = lands, modelPosition = Vector3(0, 0.12, 0), scale = Vector3(1.6, 1.6, 1.6),
  }
end

local function add(news)
  if lying[news.drop] then return end
  local place, kind = news.place, numbers.loot[news.item]
  local lands = Vector3(place.x, hero.body.entity:GetMapHeight(place.x, place.y, place.z), place.z)
  show(news.drop, { kind = kind, count = news.count, isLeft = news.laid_by == hero.body.id }, source(place), lands)
end

--- Shows how something that the hero has in his bag by now comes out of somewhere, and to him.
function loot.give(kind, from)
  given = given - 1
  show(given, { kind = kind, count = 1, isOwn = true }, from, Vector3.Lerp(from, hero.place(), 0.6))
end

local function remove(id)
  local thing = lying[id]
  lying[id] = nil
  if thing and alive(thing.object) then manager:DestroyDropItem(thing.object) end
end

local onTake

--- The hero reaches for what lies at his feet. The server says whether he gets it.
local function reach(id)
  local thing = lying[id]
  if thing and thing.rests and thing.isOwn then return onTake { drop = id, character = hero.body.id } end
  if thing and thing.rests and thing.isNear and not thing.isLeft and not hero.body.isDown then server.send("Take", { drop = id }) end
end

--- It flies to whoever has it now, and nobody needs to have seen it lie.
function onTake(news)
  local thing, by = lying[news.drop], actor.all[news.character]
  if not thing then return end
  if not by or not alive(thing.object) then return remove(news.drop) end
  lying[news.drop] = nil
  local view, light = thing.object:GetComponent(KX.Game.DropItemView), ("eff_wupin_fly_%02d"):format(thing.kind.worth)
  view.followFx = manager:InitDropPart(light, "effect/scene/" .. light .. ".prefab", thing.object, false)
  view.target = by.entity.positionAgent
  view:PickUp()
  if by ~= hero.body then return end
  loot.found:Run(thing.kind, thing.count)
end

local function clear()
  for id in pairs(lying) do remove(id) end
end

function loot.start()
  session.entered:Add(clear)
  scenes.leaving:Add(clear)
  session.on("Drop", add)
  session.on("Take", onTake)
  manager.OnItemPickAvailable = function(id)
    id = math.tointeger(id)
    if lying[id] then lying[id].rests = true end
    reach(id)
  end
  hero.meets:Add(function(id, isNear)
    if lying[id] then lying[id].isNear, lying[id].isLeft = isNear, lying[id].isLeft and isNear end
    reach(id)
  end)
  fight.rose:Add(function(body)
    if body ~= hero.body then return end
    for id in pairs(lying) do reach(id) end
  end)
end

return loot
