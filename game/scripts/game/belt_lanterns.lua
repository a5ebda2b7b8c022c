-- Lanterns at the belts of players, who wear them only in the dark, and not while swimming.

local actor = require "game.actor"
local scenes = require "scene.scenes"
local day_lighting = require "game.day_lighting"

-- The hours at which players in the valley put on and take off their belt lanterns.
local dusk, dawn = 19.3, 5.4

local function lantern(id)
  return { modelId = id, hangData = { attachHp1 = "HP_hang_saddle", hangHp1 = "HP_hang_saddle", attachMountHp1 = "HP_hang_saddle", hangMountHp1 = "HP_hang_saddle" } }
end

--- Belt lanterns as equipment. The hero wears "own". Other players wear "bright", which lights its surroundings, or "dim", which doesn't.
local own, bright, dim = lantern(431), lantern(432), lantern(433)
local none = { modelId = 0 }

-- The maximum number of other players' lanterns that light their surroundings. The number of lights per frame is limited, and the valley
-- needs some of them.
local maxBright = 6

local belt_lanterns = {}

-- The number of other players' lanterns that light their surroundings now.
local shining = 0

local function choose(body)
  if body.isMainPlayer then return own end
  return (body.weaponsInfo[2] == bright or shining < maxBright) and bright or dim
end

local function update()
  local hour, count, hasChanged = day_lighting.hour(), 0, false
  local isDark = scenes.name == "vaults" or scenes.name == "world" and (hour >= dusk or hour < dawn)
  for _, body in pairs(actor.all) do
    local worn = body.weaponsInfo
    if worn then
      local wanted = isDark and not body.entity.isSwimming and choose(body) or none
      -- At most one change per frame, since each one updates a model.
      if not hasChanged and (worn[2] or none) ~= wanted then
        worn[2], hasChanged = wanted, true
        body.entity:ChangeEquips(worn)
      end
      if worn[2] == bright then count = count + 1 end
    end
  end
  shining = count
end

function belt_lanterns.start()
  OnFrame:Add(update)
end

return belt_lanterns
