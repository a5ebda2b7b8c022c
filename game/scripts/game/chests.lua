-- Chests, and the prize wheel of the vaults. The server decides what they contain.

local actor = require "game.actor"
local balance_puzzle = require "game.balance_puzzle"
local hero = require "game.hero"
local hud = require "ui.hud"
local loot = require "game.loot"
local messages = require "core.messages"
local combat_config = require "game.combat_config"
local interactions = require "game.interactions"
local scenes = require "scene.scenes"
local server = require "net.server"

-- Seconds from the server's answer until the item appears, for a chest and for the prize wheel.
local chestDelay, wheelDelay = 0.6, 5.4

-- The chests and the prize wheel of the current scene, by their names in cfg/fights.json: position, size, prompt, opening animation and lock.
local here = {}

local chests = {}

--- Adds a chest and returns its entry. To unlock the chest, set "lock" in the entry to nil. When the server has refilled it, it is closed and
--- locked again.
--- The function "unlock" in the entry, if any, is called when the player interacts with the locked chest.
--- @param name its name in cfg/fights.json
--- @param lock the prompt of the locked chest; nil for an unlocked one
function chests.addChest(name, place, yaw, lock)
  local chest
  local function create()
    chest = actor.create("Door", { id = -50 - combat_config.chests[name].id, position = { place.X, place.Y, place.Z, yaw }, modelPath = "things/chest.prefab" })
  end
  create()
  here[name] = {
    place = place, top = place + Vector3(0, 0.7, 0), radius = 0.6, text = "Open the chest", lock = lock, after = chestDelay,
    open = function()
      chest.entity:PlayAnimation()
      Sounds.PlayOnce("event:/Fx/Things/Chest", place)
    end,
    close = function()
      here[name].lock = lock
      create()
    end,
  }
  return here[name]
end

--- Asks the server to open a chest or to turn the prize wheel, by its name in cfg/fights.json.
function chests.open(name)
  server.send("Find", { find = combat_config.chests[name].id })
end

local function onFind(message)
  local kind = combat_config.chests[message.find]
  local find = here[kind.name]
  -- If the player has pressed the key twice, there is a second answer while the chest is already open.
  if not find or find.isOpen then return end
  if message.held == 0 then return hud.notify("There is nothing in it for you now", 4) end
  find.isOpen = true
  find.open(message.held)
  hero.body.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(find.after))
    if here[kind.name] == find then loot.give(combat_config.items[kind.items[message.held]], find.place + Vector3(0, 0.5, 0)) end
    coroutine.yield(WaitSeconds(kind.refillSeconds - find.after))
    if here[kind.name] ~= find then return end
    find.isOpen = false
    if find.close then find.close() end
  end)
end

local function findInteraction(at)
  for name, find in pairs(here) do
    if not find.isOpen and Vector3.Distance(at, find.place) < interactions.reach then
      if find.lock then return find.lock, find.unlock, find end
      return find.text, function() chests.open(name) end, find
    end
  end
end

local function findClosed()
  local found = {}
  for _, find in pairs(here) do
    if not find.isOpen then table.insert(found, find) end
  end
  return found
end

local function furnishVaults()
  local chest, wheel = GameObject.Find "Chest", GameObject.Find "Prize wheel"
  if chest then
    local locked = chests.addChest("chest", chest.Transform.Position, chest.Transform.EulerAngles.Y, "The chest is locked. The ball belongs into the hollow")
    balance_puzzle.onSolved = function() locked.lock = nil end
  end
  if wheel then
    here.wheel = {
      place = wheel.Transform.Position, top = wheel.Transform.Position + Vector3(0, 2, 0), radius = 1, text = "Turn the wheel", after = wheelDelay,
      open = function(held)
        messages.send("BOSS_LOTTERY_ROTATE", held - 1)
        Sounds.PlayOnce("event:/Fx/Things/Wheel", wheel.Transform.Position)
      end,
    }
  end
end

function chests.start()
  scenes.ready:Add(function(name)
    if name == "vaults" then furnishVaults() end
  end)
  scenes.leaving:Add(function() here = {} end)
  server.on("Find", onFind)
  interactions.add(findInteraction)
  interactions.addObjects(findClosed)
end

return chests
