-- Chooses the music: by hour, by scene, or that of combat. The music of a scene starts while it is loading.

local evening = require "game.evening"
local fight = require "game.fight"
local hero = require "game.hero"
local scenes = require "scene.scenes"
local day_lighting = require "game.day_lighting"

-- Seconds between two choices of the music, and seconds without a hit on or by the hero after which the music of combat ends.
local interval, combatSeconds = 1, 9

--- The music by scene, except for the valley.
local places = { login = "Quiet", mirror = "Quiet", vaults = "Vaults" }

-- The music of the valley from each hour on.
local hours = { { 0, "Night" }, { 4.8, "Dawn" }, { 9, "Day" }, { 17, "Evening" }, { 20.6, "Night" } }

-- The audio player for the music, attached to the audio manager, which outlives scenes.
local player = KX.AppFacade.audioManager.GameObject:AddComponent(KX.Game.AudioPlayer)

local music = {}
local nextCheck, combatEnds = 0, 0

-- The current music and the id of its playback.
local current, playbackId = nil, 0

local function choose()
  if hero.body and Time.GameTime < combatEnds then return "Danger" end
  -- After a victory there is only the bell, until the cutscene of the morning begins with its own music.
  if evening.awaitsMorning then return end
  if scenes.name ~= "world" then return places[scenes.name] end
  local hour, chosen = day_lighting.hour()
  for _, piece in ipairs(hours) do
    if hour >= piece[1] then chosen = piece[2] end
  end
  return chosen
end

local function check()
  if Time.RealTime < nextCheck then return end
  nextCheck = Time.RealTime + interval
  local wanted = choose()
  if wanted == current then return end
  if current then player:StopAudioById(playbackId) end
  current, playbackId = wanted, playbackId + 1
  if current then player:PlayAudioAt("event:/Music/" .. current, Vector3.Zero, nil, false, 0, playbackId) end
end

function music.start()
  fight.damaged:Add(function(entity, amount, by)
    -- "by" is nil for bites of a swarm, whose members aren't entities.
    if amount > 0 and hero.body and (entity == hero.body or by == hero.body) then combatEnds = Time.GameTime + combatSeconds end
  end)
  fight.defeated:Add(function(entity)
    if entity == hero.body or entity.kind and entity.kind.name == "keeper" then combatEnds = 0 end
  end)
  OnFrame:Add(check)
end

return music
