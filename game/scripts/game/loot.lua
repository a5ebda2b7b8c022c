-- What fallen creatures leave behind: it lies there until somebody takes it up.

local numbers = require "game.numbers"
local offers = require "game.offers"
local server = require "net.server"
local session = require "game.session"
local hero = require "game.hero"

-- The models of loot have the numbers after this one.
local models = 410

-- How fast it turns, in degrees a second.
local spin = 40
local turn = 0

local loot = {
  --- How many of each thing the hero has taken, by their names.
  taken = {},

  --- The hero has taken something; with what it is.
  found = Event(),
}

-- What lies there, by its number: what it is, and its object.
local lying = {}

local function remove(id)
  local thing = lying[id]
  lying[id] = nil
  if thing and alive(thing.object) then GameObject.Destroy(thing.object) end
end

local function clear()
  for id in pairs(lying) do remove(id) end
end

local function add(news)
  remove(news.drop)
  local model, place = models + news.item, news.place
  local object = Framework.ResourceManager.Instantiate(("item/%d/prefabs/%d.prefab"):format(model, model))
  object.Transform.Position = Vector3(place.x, hero.body.entity:GetMapHeight(place.x, place.y, place.z), place.z)
  lying[news.drop] = { kind = numbers.loot[news.item], object = object }
end

--- What lies nearest can be taken up.
local function offerToTake(at)
  local nearest, least = nil, offers.reach
  for id, thing in pairs(lying) do
    local distance = Vector3.Distance(at, thing.object.Transform.Position)
    if distance < least then nearest, least = id, distance end
  end
  if nearest then return "Take up " .. lying[nearest].kind.title, function() server.send("Take", { drop = nearest }) end end
end

function loot.start()
  local own
  session.entered:Add(function(world)
    clear()
    own = world.self.id
  end)
  server.on("Drop", add)
  server.on("Take", function(news)
    local thing = lying[news.drop]
    remove(news.drop)
    if not thing or news.character ~= own then return end
    local name = thing.kind.name
    loot.taken[name] = (loot.taken[name] or 0) + 1
    loot.found:Run(thing.kind)
  end)
  offers.add(offerToTake)
  OnFrame:Add(function(seconds)
    turn = (turn + spin * seconds) % 360
    local angles = Vector3(0, turn, 0)
    for _, thing in pairs(lying) do thing.object.Transform.EulerAngles = angles end
  end)
end

return loot
