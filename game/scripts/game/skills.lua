-- The skills that there are for a hero, and those that he has at hand.

local numbers = require "game.numbers"
local settings = require "core.settings"

local skills = {
  --- All of them, as numbers.skills knows them.
  all = {},

  --- The names of those at hand, in the order of their keys.
  worn = {},

  --- Others are at hand.
  changed = Event(),
}

-- Those of people have the first numbers.
while numbers.skills[#skills.all + 1] do skills.all[#skills.all + 1] = numbers.skills[#skills.all + 1] end

for name in settings.get("skills"):gmatch "%S+" do skills.worn[#skills.worn + 1] = name end

--- Gives a skill a slot. If it had another one, the two change places.
function skills.wear(slot, name)
  for i, other in ipairs(skills.worn) do
    if other == name then skills.worn[i] = skills.worn[slot] end
  end
  skills.worn[slot] = name
  settings.set("skills", table.concat(skills.worn, " "))
  skills.changed:Run()
end

return skills
