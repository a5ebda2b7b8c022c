-- What cfg/fights.json says of skills, creatures and loot, found by name, such as "mill_wheel", and by the numbers that messages carry.
-- Each has a title for players, such as "Mill Wheel".

local fights = require "cfg.fights"

local function list(things)
  local found = {}
  for name, thing in pairs(things) do
    thing.name, thing.title = name, name:gsub("_", " "):gsub("%f[%a]%l", string.upper)
    found[name], found[thing.id] = thing, thing
  end
  return found
end

return {
  people = fights.people,
  skills = list(fights.skills),
  creatures = list(fights.creatures),
  loot = list(fights.loot),
}
