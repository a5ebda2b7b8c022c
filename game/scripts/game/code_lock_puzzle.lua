-- A chest in the ruin with a combination lock. Three lanterns on the way show the digits once they burn.

local evening = require "game.evening"
local chests = require "game.chests"
local lock = require "ui.lock_panel"
local evening_config = require "cfg.evening"
local interactions = require "game.interactions"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"

--- The names of the lanterns whose posts bear the digits of the combination, in the order of the digits on the lock.
local posts = { "field", "pasture", "tower" }
local order = { "first", "second", "last" }

local code_lock_puzzle = {}

-- The date on which the evening began, in days since 1970-01-01.
local date = 0

--- Returns a digit of the combination, by its position. It depends only on the date on which the evening began, so that players can help each
--- other, also after midnight.
local function digit(i) return date * 617 // 10 ^ (#posts - i) % 10 end

--- Returns a prompt with the digit on the post of a burning lantern near a position, or nil.
local function read(at)
  for i, name in ipairs(posts) do
    for _, lantern in ipairs(evening_config.lanterns) do
      local isNear = (at.X - lantern.at[1]) ^ 2 + (at.Z - lantern.at[2]) ^ 2 < interactions.reach ^ 2
      if lantern.name == name and isNear and evening.burning[lantern.id] then return ("Scratched into the post: the %s is %d"):format(order[i], digit(i)) end
    end
  end
end

local function onTime(time) date = time.evening_date end

function code_lock_puzzle.start()
  session.entered:Add(function(world) onTime(world.time) end)
  server.on("TimeOfDay", onTime)
  scenes.ready:Add(function(name)
    local place = name == "world" and GameObject.Find "Strongbox"
    if not place then return end
    local chest = chests.addChest("strongbox", place.Transform.Position, place.Transform.EulerAngles.Y, "Turn the drums of the lock")
    chest.unlock = function()
      lock.ask({ digit(1), digit(2), digit(3) }, function()
        chest.lock = nil
        chests.open "strongbox"
      end)
    end
  end)
  interactions.add(read)
end

return code_lock_puzzle
