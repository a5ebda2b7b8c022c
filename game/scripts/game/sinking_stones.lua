-- Loose flagstones by the watchtower. They sink under the hero's weight and come back after a while.

local hero = require "game.hero"
local scenes = require "scene.scenes"

-- The distance from the stones within which the hero makes them sink, in metres.
local triggerRadius = 1.6

local sinking_stones = {}
local stones

local function check()
  if not hero.body then return end
  local offset = hero.place() - stones.Transform.Position
  if offset.X ^ 2 + offset.Z ^ 2 < triggerRadius ^ 2 and math.abs(offset.Y) < 0.5 then stones:SetBroken(true) end
end

function sinking_stones.start()
  scenes.ready:Add(function(name)
    local found = name == "world" and GameObject.Find "Loose terrace"
    if not found then return end
    stones = found:GetComponent(KX.Game.TerraceBoxView)
    stones.onBoxBroken = function() stones:SetFallRock() end
    OnFrame:Add(check)
  end)
  scenes.leaving:Add(function() OnFrame:Remove(check) end)
end

return sinking_stones
