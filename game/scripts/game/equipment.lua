-- What people carry, and where it hangs, by the numbers of what they wear.

local equipment = {}

--- Comes from the back into the right hand. While one rides, it hangs at the saddle.
local weapon = { attachHp = "HP_right_hand", hangHp = "HP_hang_back", attachMountHp = "HP_right_hand", hangMountHp = "HP_hang_saddle" }

local pieces = {
  [401] = weapon,
  [402] = weapon,
  [403] = weapon,
}

--- The "weaponsInfo" of somebody who wears these things.
function equipment.of(wears)
  local info = { needEquipModel = true, { modelId = 0 } }
  for _, number in ipairs(wears) do
    if pieces[number] then info[1] = { modelId = number, primary = true, hangData = pieces[number] } end
  end
  return info
end

return equipment
