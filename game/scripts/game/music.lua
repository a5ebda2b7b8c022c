-- Which music is heard: that of the hour, of the vaults, or of a fight.

local fight = require "game.fight"
local hero = require "game.hero"
local scenes = require "scene.scenes"
local sky = require "game.sky"

-- Seconds between two looks, and how long a fight lasts after its last blow.
local interval, calm = 1, 9

-- From which hour on something is heard.
local hours = { { 0, "Night" }, { 4.8, "Dawn" }, { 9, "Day" }, { 17, "Evening" }, { 20.6, "Night" } }

local music = {}
local next, peace = 0, 0

local function choose()
  if Time.GameTime < peace then return "Danger" end
  if scenes.name == "vaults" then return "Vaults" end
  local hour, chosen = sky.hour()
  for _, piece in ipairs(hours) do
    if hour >= piece[1] then chosen = piece[2] end
  end
  return chosen
end

local function look()
  if Time.RealTime < next or not hero.body then return end
  next = Time.RealTime + interval
  hero.body.entity:PlayBGM("event:/Music/" .. choose())
end

function music.start()
  fight.hurt:Add(function(body, amount, by)
    if amount > 0 and by and (body == hero.body or by == hero.body) then peace = Time.GameTime + calm end
  end)
  fight.fell:Add(function(body)
    if body == hero.body or body.kind and body.kind.name == "keeper" then peace = 0 end
  end)
  OnFrame:Add(look)
end

return music
