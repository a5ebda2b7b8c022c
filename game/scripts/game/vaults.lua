-- The way down into the vaults below the watchtower, and back up. Down there everybody is alone.

local scenes = require "scene.scenes"
local session = require "game.session"
local others = require "game.others"
local hero = require "game.hero"

-- Seconds between two looks.
local interval = 0.25

-- The doorway of the tower.
local gate = Vector3(93, 0, 206)

--- Where each way begins, and where it leads.
local ways = {
  world = {
    isTaken = function(at) return (at.X - gate.X) ^ 2 + (at.Z - gate.Z) ^ 2 < 1.5 end,
    go = function()
      session.leaveWorld()
      others.clear()
      scenes.open "vaults"
    end,
  },
  vaults = {
    -- The only thing to climb is the stairs.
    isTaken = function(at) return at.Y > 1.2 end,
    go = function() scenes.open "world" end,
  },
}

local vaults = {}
local way
local next = 0

local function look()
  if not way or Time.RealTime < next then return end
  next = Time.RealTime + interval
  if not hero.body or not way.isTaken(hero.place()) then return end
  local taken = way
  way = nil
  taken.go()
end

function vaults.start()
  scenes.leaving:Add(function() way = nil end)
  scenes.ready:Add(function(name) way = ways[name] end)
  OnFrame:Add(look)
end

return vaults
