-- Gaits: walking, riding and flying. They are visible to all players.

local pb = require "pb"
local actor = require "game.actor"
local interpolation = require "game.interpolation"

-- Seconds from the end of a flight until the wings are taken off.
local wingsOffDelay = 1.5

local flightSound = "event:/Fx/Character/Wings"

local pair = { modelId = 601, isWing = true, hangData = { attachHp = "HP_back", hangHp = "HP_back" } }
local none = { modelId = 0 }

local locomotion = {
  --- The gaits in the protocol: their ids by name, and their names by id.
  numbers = pb.enum "game.Gait",

  --- The duration of mounting, in seconds.
  mountSeconds = 0.35,

  --- Raised when an entity starts or stops riding or flying; with its table.
  changed = Event(),
}

-- ---- Horses ----

local Horse = actor.kind()
Horse.modelId, Horse.hangHp, Horse.runHangHp = 501, "HP_mount_sit", "HP_mount_run_sit"
Horse.slowest, Horse.fastest, Horse.stance = 1.7, 9, 1.2

--- Spawns a horse without a rider at a position { x, y, z, yaw }, and returns its table.
function locomotion.createHorse(id, position)
  local horse = actor.create("Mount", { id = id, position = position }, Horse)
  horse.eModel, horse.entityRoot = horse.entity, horse.entity.Transform.Parent
  return horse
end

--- Puts a rider on his horse, if the models of both are loaded. Called again whenever one of them is loaded.
local function seat(body)
  local horse = body.horse
  if body.gait ~= "RIDING" or not body.entity:GetBone(horse.hangHp) or not horse.entity:GetBone(horse.hangHp) then return end
  body.entity:HangMount(horse)
  body.entity:StartMount()
end

-- ---- Start and end of each gait ----

local transitions = {}

transitions.ON_FOOT = {
  begin = function() end,
  finish = function() end,
}

transitions.RIDING = {
  begin = function(body)
    if not body.horse then
      local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
      body.horse = locomotion.createHorse(-1000 - body.id, { x, y, z, yaw })
    end
    interpolation.stop(body.horse)
    body.isRide, body.fastest, body.horse.rider, body.horse.mustFinishRide = true, Horse.fastest, body, true
    seat(body)
    body:sound "People/Mount"
  end,

  -- Ends riding: the rider dismounts, and the horse stays there.
  finish = function(body)
    local horse = body.horse
    local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
    body.isRide, body.fastest, horse.rider = false, nil, nil
    body.entity:StopMount()
    body.entity:UnHangMount(horse)
    local root = horse.entity.Transform
    root.LocalPosition, root.LocalRotation = Vector3.Zero, Quaternion.Identity
    horse:teleport { x = x, y = y, z = z, yaw = yaw }
    horse.entity:StopMoveAnim()
  end,
}

local function wear(body, what)
  if body.weaponsInfo[3] == what then return end
  body.weaponsInfo[2], body.weaponsInfo[3] = body.weaponsInfo[2] or none, what
  body.entity:ChangeEquips(body.weaponsInfo)
end

transitions.FLYING = {
  begin = function(body)
    wear(body, pair)
    body.entity:SetFlySound(flightSound, flightSound)
    body.entity:ChangeFlyState(true)
    body.entity:PlayFlySound()
  end,
  finish = function(body)
    body.entity:ChangeFlyState(false)
    body.entity:StartRoutine(function()
      coroutine.yield(WaitSeconds(wingsOffDelay))
      if body.entity and body.gait ~= "FLYING" then wear(body, none) end
    end)
  end,
}

--- Changes the gait of an entity to "RIDING", "FLYING" or "ON_FOOT". Spawns a horse for a rider without one, and puts on or takes off wings.
function locomotion.setGait(body, gait)
  if gait == body.gait then return end
  interpolation.stop(body)
  transitions[body.gait].finish(body)
  body.gait = gait
  transitions[gait].begin(body)
  if body.speed then body:setSpeed(body.speed) end
  locomotion.changed:Run(body)
end

-- Mounts again after a change of the rider's model, or if the horse's model was loaded later.
actor.modelLoaded:Add(function(body)
  if body.rider then seat(body.rider) elseif body.horse then seat(body) end
end)

actor.despawning:Add(function(body)
  if body.horse then body.horse:destroy() end
end)

return locomotion
