-- The combat configuration from cfg/fights.json: skills, buffs, creatures and items, by name ("mill_wheel") and by the id used in messages.
-- Each entry has a title for players, such as "Mill Wheel".

local fights = require "cfg.fights"
local things = require "cfg.things"

local function list(things)
  local found = {}
  for name, thing in pairs(things) do
    thing.name, thing.title = name, name:gsub("_", " "):gsub("%f[%a]%l", string.upper)
    found[name], found[thing.id] = thing, thing
  end
  return found
end

local loot = list(fights.loot)
for name, thing in pairs(things) do
  for key, value in pairs(thing) do loot[name][key] = value end
end

return {
  people = fights.people,
  bag = fights.bag,
  skills = list(fights.skills),
  buffs = list(fights.buffs),
  creatures = list(fights.creatures),
  swarms = list(fights.swarms),
  loot = loot,
  finds = list(fights.finds),
}
