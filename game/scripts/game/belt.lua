-- Where it is dark, a lantern burns at the hero's belt.

local hero = require "game.hero"
local scenes = require "scene.scenes"
local sky = require "game.sky"

-- The hours at which he lights it, and puts it out.
local dusk, dawn = 19.3, 5.4

local lantern = { modelId = 431, hangData = { attachHp1 = "HP_hang_saddle", hangHp1 = "HP_hang_saddle", attachMountHp1 = "HP_hang_saddle", hangMountHp1 = "HP_hang_saddle" } }
local none = { modelId = 0 }

local belt = {}

local function update()
  local body = hero.body
  if not body or not body.entity then return end
  local hour = sky.hour()
  local wanted = (scenes.name == "vaults" or hour >= dusk or hour < dawn) and lantern or none
  if (body.weaponsInfo[2] or none) == wanted then return end
  body.weaponsInfo[2] = wanted
  body.entity:ChangeEquips(body.weaponsInfo)
end

function belt.start()
  OnFrame:Add(update)
end

return belt
