-- The combat configuration from cfg/fights.json: skills, buffs, creatures and items, by name ("mill_wheel") and by the id used in messages.
-- Each entry has a title for players, such as "Mill Wheel".

local fights = require "cfg.fights"
local things = require "cfg.things"

local function index(entries)
  local indexed = {}
  for name, entry in pairs(entries) do
    entry.name, entry.title = name, name:gsub("_", " "):gsub("%f[%a]%l", string.upper)
    indexed[name], indexed[entry.id] = entry, entry
  end
  return indexed
end

local items = index(fights.items)
for name, thing in pairs(things) do
  for key, value in pairs(thing) do items[name][key] = value end
end

return {
  players = fights.players,
  bag = fights.bag,
  skills = index(fights.skills),
  buffs = index(fights.buffs),
  creatures = index(fights.creatures),
  swarms = index(fights.swarms),
  items = items,
  chests = index(fights.chests),
}
