-- How people get on besides on foot: on a horse, and on wings. Everybody sees it of everybody.

local pb = require "pb"
local actor = require "game.actor"
local gliding = require "game.gliding"

-- Wings stay on the back for so long when one stands again, in seconds.
local rest = 1.5

-- What one hears of them.
local rushing = "event:/Fx/Character/Wings"

local pair = { modelId = 601, isWing = true, hangData = { attachHp = "HP_back", hangHp = "HP_back" } }
local none = { modelId = 0 }

local gaits = {
  --- The numbers by which messages call them, and their names by those.
  numbers = pb.enum "game.Gait",

  --- Somebody gets on in another way; with his table.
  changed = Event(),
}

-- ---- Horses ----

local Horse = actor.kind()
Horse.modelId, Horse.hangHp, Horse.runHangHp = 501, "HP_mount_sit", "HP_mount_run_sit"
Horse.slowest, Horse.fastest = 1.7, 9

--- Makes a horse that waits for its rider.
function gaits.createHorse(id, position)
  local horse = actor.create("Mount", { id = id, position = position }, Horse)
  horse.eModel, horse.entityRoot = horse.entity, horse.entity.Transform.Parent
  return horse
end

--- Seats somebody as soon as both have their bodies.
local function seat(body)
  local horse = body.horse
  if body.gait ~= "RIDING" or not body.entity:GetBone(horse.hangHp) or not horse.entity:GetBone(horse.hangHp) then return end
  body.entity:HangMount(horse)
  body.entity:StartMount()
end

-- ---- Each way begins and ends ----

local ways = {}

ways.ON_FOOT = {
  begin = function() end,
  finish = function() end,
}

ways.RIDING = {
  begin = function(body)
    if not body.horse then
      local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
      body.horse = gaits.createHorse(-1000 - body.id, { x, y, z, yaw })
    end
    body.isRide, body.fastest, body.horse.rider = true, Horse.fastest, body
    seat(body)
    body:sound "People/Mount"
  end,

  -- The horse stays where one has left it.
  finish = function(body)
    local horse = body.horse
    local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
    body.isRide, body.fastest, horse.rider = false, nil, nil
    body.entity:StopMount()
    body.entity:UnHangMount(horse)
    local root = horse.entity.Transform
    root.LocalPosition, root.LocalRotation = Vector3.Zero, Quaternion.Identity
    horse:put { x = x, y = y, z = z, yaw = yaw }
    horse.entity:StopMoveAnim()
  end,
}

local function wear(body, what)
  if body.weaponsInfo[3] == what then return end
  body.weaponsInfo[2], body.weaponsInfo[3] = body.weaponsInfo[2] or none, what
  body.entity:ChangeEquips(body.weaponsInfo)
end

ways.FLYING = {
  begin = function(body)
    wear(body, pair)
    body.entity:SetFlySound(rushing, rushing)
    body.entity:ChangeFlyState(true)
  end,
  finish = function(body)
    body.entity:ChangeFlyState(false)
    body.entity:StartRoutine(function()
      coroutine.yield(WaitSeconds(rest))
      if body.entity and body.gait ~= "FLYING" then wear(body, none) end
    end)
  end,
}

--- Lets somebody ride, fly or walk from now on: "RIDING", "FLYING" or "ON_FOOT".
function gaits.take(body, gait)
  if gait == body.gait then return end
  gliding.stop(body)
  ways[body.gait].finish(body)
  body.gait = gait
  ways[gait].begin(body)
  if body.speed then body:go(body.speed) end
  gaits.changed:Run(body)
end

-- Who has changed his clothes sits down again, and so does who came before his horse.
actor.embodied:Add(function(body)
  if body.rider then seat(body.rider) elseif body.horse then seat(body) end
end)

actor.left:Add(function(body)
  if body.horse then body.horse:destroy() end
end)

return gaits
