-- Chests, and the prize wheel of the vaults. The server decides what they contain.

local actor = require "game.actor"
local balance = require "game.balance"
local hero = require "game.hero"
local hud = require "ui.hud"
local loot = require "game.loot"
local messages = require "core.messages"
local numbers = require "game.numbers"
local offers = require "game.offers"
local scenes = require "scene.scenes"
local server = require "net.server"

-- Seconds from the server's answer until the item appears, for a chest and for the wheel.
local lifts, spins = 0.6, 5.4

-- The chests and the wheel of the current scene, by their names in cfg/fights.json: position, prompt, opening animation and lock.
local here = {}

local finds = {}

--- Adds a chest, by its name in the "finds" of cfg/fights.json. It is locked while "lock" is set: the text of the prompt.
--- The interaction then calls "unlock", if given.
function finds.addChest(name, place, yaw, lock)
  local chest = actor.create("Door", { id = -50 - numbers.finds[name].id, position = { place.X, place.Y, place.Z, yaw }, modelPath = "things/chest.prefab" })
  here[name] = {
    place = place, text = "Open the chest", lock = lock, after = lifts,
    open = function()
      chest.entity:PlayAnimation()
      Sounds.PlayOnce("event:/Fx/Things/Chest", place)
    end,
  }
  return here[name]
end

--- Asks the server to open it.
function finds.open(name)
  server.send("Find", { find = numbers.finds[name].id })
end

local function onFind(news)
  local kind = numbers.finds[news.find]
  local find = here[kind.name]
  if not find then return end
  if news.held == 0 then return hud.say("There is nothing in it for you now", 4) end
  find.isOpen = true
  find.open(news.held)
  hero.body.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(find.after))
    if here[kind.name] == find then loot.give(numbers.loot[kind.holds[news.held]], find.place + Vector3(0, 0.5, 0)) end
  end)
end

local function offer(at)
  for name, find in pairs(here) do
    if not find.isOpen and Vector3.Distance(at, find.place) < offers.reach then
      if find.lock then return find.lock, find.unlock end
      return find.text, function() finds.open(name) end
    end
  end
end

local function furnishVaults()
  local chest, wheel = GameObject.Find "Chest", GameObject.Find "Prize wheel"
  if chest then
    local locked = finds.addChest("chest", chest.Transform.Position, chest.Transform.EulerAngles.Y, "The chest is locked. The ball belongs into the hollow")
    balance.onSolved = function() locked.lock = nil end
  end
  if wheel then
    here.wheel = {
      place = wheel.Transform.Position, text = "Turn the wheel", after = spins,
      open = function(held)
        messages.send("BOSS_LOTTERY_ROTATE", held - 1)
        Sounds.PlayOnce("event:/Fx/Things/Wheel", wheel.Transform.Position)
      end,
    }
  end
end

function finds.start()
  scenes.ready:Add(function(name)
    if name == "vaults" then furnishVaults() end
  end)
  scenes.leaving:Add(function() here = {} end)
  server.on("Find", onFind)
  offers.add(offer)
end

return finds
