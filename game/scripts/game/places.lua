-- Detects when the hero enters a named place for the first time.

local all = require "cfg.place_names"
local hero = require "game.hero"
local scenes = require "scene.scenes"

-- Seconds between two checks whether the hero has entered a place.
local interval = 0.4

local places = {
  --- The name of a place that the hero has just entered for the first time since the start of the game. The panel that shows it resets it
  --- to nil.
  discovered = nil,
}

local known = {}
local nextCheck = 0

local function isAt(place, at)
  return not place.at or (at.X - place.at[1]) ^ 2 + (at.Z - place.at[2]) ^ 2 < place.reach ^ 2
end

local function check()
  if Time.RealTime < nextCheck then return end
  nextCheck = Time.RealTime + interval
  if not hero.body or not scenes.isReady then return end
  local at = hero.place()
  for _, place in ipairs(all[scenes.name] or {}) do
    if isAt(place, at) then
      if not known[place] then places.discovered = place.title end
      known[place] = true
      return
    end
  end
end

function places.start()
  OnFrame:Add(check)
end

return places
