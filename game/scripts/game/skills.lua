-- The hero's skills, and those in the quick slots.

local combat_config = require "game.combat_config"
local settings = require "core.settings"

local skills = {
  --- All skills of players, by id.
  all = {},

  --- The names of the equipped skills, in the order of their quick slots.
  equipped = {},

  --- Raised when the equipped skills have changed.
  changed = Event(),
}

-- The ids of the players' skills come first, without a gap.
while combat_config.skills[#skills.all + 1] do skills.all[#skills.all + 1] = combat_config.skills[#skills.all + 1] end

for name in settings.get("skills"):gmatch "%S+" do skills.equipped[#skills.equipped + 1] = name end

--- Equips a skill in a quick slot. If another slot has it, the two slots swap their skills.
function skills.equip(slot, name)
  for i, other in ipairs(skills.equipped) do
    if other == name then skills.equipped[i] = skills.equipped[slot] end
  end
  skills.equipped[slot] = name
  settings.set("skills", table.concat(skills.equipped, " "))
  skills.changed:Run()
end

return skills
