-- The hero's inventory, and the use of items. The server is authoritative.

local clock = KX.AppFacade.gameManager
local hero = require "game.hero"
local messages = require "core.messages"
local combat_config = require "game.combat_config"
local server = require "net.server"
local settings = require "core.settings"

local bag = {
  --- The id of the cooldown group that all food and drink share.
  meals = 1,

  --- The number of slots in the inventory.
  size = combat_config.bag.slots,

  --- The used slots, by descending rarity: each has its "thing", an item of combat_config.items, and a "count".
  slots = {},

  --- Raised when the inventory or the item of a quick slot has changed.
  changed = Event(),
}

local counts = {}

-- When the cooldown of food and drink ends, in seconds of server time.
local nextMeal = 0

--- Returns how many items of a name the hero has.
function bag.count(name)
  if not combat_config.items[name] then error("there is no item " .. tostring(name) .. " in cfg/fights.json", 2) end
  return counts[name] or 0
end

--- Returns the item that is assigned to the first or second quick slot, even if the hero has none left. Nil for an empty slot.
function bag.quickItem(slot)
  return combat_config.items[settings.get("thing" .. slot)]
end

--- Assigns an item to the first or second quick slot, and removes it from the other one.
function bag.setQuickItem(slot, thing)
  local other = 3 - slot
  if bag.quickItem(other) == thing then settings.set("thing" .. other, "") end
  settings.set("thing" .. slot, thing.name)
  bag.changed:Run()
end

--- Eats or drinks an item, and returns whether that was possible. If not, the second result tells the player why. It is nil during the
--- cooldown and without a living hero.
function bag.use(thing)
  local body = hero.body
  if bag.count(thing.name) == 0 then return false, "There is no " .. thing.title .. " left" end
  if not body or body.isDown or clock:GameTime() < nextMeal then return false end
  if body.health == body.mostHealth then return false, "You are whole, and not hungry" end
  local wait = combat_config.players.mealCooldown
  nextMeal = clock:GameTime() + wait
  messages.send("ITEM_CD_UPDATED", { groupId = bag.meals, groupNt = math.floor(nextMeal * 1000), groupCD = wait * 1000 })
  body:sound "People/Eat"
  server.send("UseThing", { item = thing.id })
  return true
end

function bag.layDown(thing, count)
  server.send("LayDown", { thing = { item = thing.id, count = count } })
end

local function onBag(message)
  counts, bag.slots = {}, {}
  table.sort(message.things, function(a, b)
    local one, other = combat_config.items[a.item], combat_config.items[b.item]
    return one.rarity ~= other.rarity and one.rarity > other.rarity or one.rarity == other.rarity and one.id < other.id
  end)
  for _, entry in ipairs(message.things) do
    local thing = combat_config.items[entry.item]
    counts[thing.name] = entry.count
    for left = entry.count, 1, -combat_config.bag.stackSize do
      bag.slots[#bag.slots + 1] = { thing = thing, count = math.min(left, combat_config.bag.stackSize) }
    end
  end
  bag.changed:Run()
end

function bag.start()
  server.on("Bag", onBag)
end

return bag
