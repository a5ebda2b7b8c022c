-- What the hero has, and what he does with it. The server counts it.

local clock = KX.AppFacade.gameManager
local hero = require "game.hero"
local messages = require "core.messages"
local numbers = require "game.numbers"
local server = require "net.server"
local settings = require "core.settings"

local bag = {
  --- The number of the group that waits together: all that one eats and drinks.
  meals = 1,

  --- So many places it has.
  size = numbers.bag.places,

  --- Those that are taken, the most precious first: each has its "thing", as numbers.loot knows it, and a "count".
  places = {},

  --- Something has come, gone, or been put at hand.
  changed = Event(),
}

local counts = {}

-- When the next meal can begin, by the server's time.
local nextMeal = 0

--- How many of a thing there are, by its name.
function bag.count(name)
  return counts[name] or 0
end

--- What lies at hand in one of the two slots; nothing when it is empty.
function bag.atHand(slot)
  return numbers.loot[settings.get("thing" .. slot)]
end

--- Puts a thing at hand. From the other slot it goes.
function bag.carry(slot, thing)
  local other = 3 - slot
  if bag.atHand(other) == thing then settings.set("thing" .. other, "") end
  settings.set("thing" .. slot, thing.name)
  bag.changed:Run()
end

--- Eats or drinks a thing. Else it says why not.
function bag.use(thing)
  local body = hero.body
  if bag.count(thing.name) == 0 then return false, "There is no " .. thing.title .. " left" end
  if not body or body.isDown or clock:GameTime() < nextMeal then return false end
  if body.health == body.mostHealth then return false, "You are whole, and not hungry" end
  local wait = numbers.people.meal
  nextMeal = clock:GameTime() + wait
  messages.send("ITEM_CD_UPDATED", { groupId = bag.meals, groupNt = math.floor(nextMeal * 1000), groupCD = wait * 1000 })
  body:sound "People/Eat"
  server.send("UseThing", { item = thing.id })
  return true
end

function bag.layDown(thing, count)
  server.send("LayDown", { thing = { item = thing.id, count = count } })
end

local function onBag(news)
  counts, bag.places = {}, {}
  table.sort(news.things, function(a, b)
    local one, other = numbers.loot[a.item], numbers.loot[b.item]
    return one.worth ~= other.worth and one.worth > other.worth or one.worth == other.worth and one.id < other.id
  end)
  for _, news in ipairs(news.things) do
    local thing = numbers.loot[news.item]
    counts[thing.name] = news.count
    for left = news.count, 1, -numbers.bag.most do
      bag.places[#bag.places + 1] = { thing = thing, count = math.min(left, numbers.bag.most) }
    end
  end
  bag.changed:Run()
end

function bag.start()
  server.on("Bag", onBag)
end

return bag
