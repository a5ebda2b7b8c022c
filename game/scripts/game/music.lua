-- Which music is heard: that of the hour, of a place, or of a fight. That of a place begins while it still loads.

local fight = require "game.fight"
local hero = require "game.hero"
local scenes = require "scene.scenes"
local sky = require "game.sky"

-- Seconds between two looks, and how long a fight lasts after its last blow.
local interval, calm = 1, 9

--- Scenes that have a music of their own.
local places = { login = "Quiet", mirror = "Quiet", vaults = "Vaults" }

-- From which hour on something is heard in the valley.
local hours = { { 0, "Night" }, { 4.8, "Dawn" }, { 9, "Day" }, { 17, "Evening" }, { 20.6, "Night" } }

-- It plays beside the manager of all sounds, which stays from scene to scene.
local player = KX.AppFacade.audioManager.GameObject:AddComponent(KX.Game.AudioPlayer)

local music = {}
local next, peace = 0, 0

-- What is heard, and its number.
local heard, number = nil, 0

local function choose()
  if hero.body and Time.GameTime < peace then return "Danger" end
  if scenes.name ~= "world" then return places[scenes.name] end
  local hour, chosen = sky.hour()
  for _, piece in ipairs(hours) do
    if hour >= piece[1] then chosen = piece[2] end
  end
  return chosen
end

local function look()
  if Time.RealTime < next then return end
  next = Time.RealTime + interval
  local wanted = choose()
  if wanted == heard then return end
  if heard then player:StopAudioById(number) end
  heard, number = wanted, number + 1
  if heard then player:PlayAudioAt("event:/Music/" .. heard, Vector3.Zero, nil, false, 0, number) end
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
