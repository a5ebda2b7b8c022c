-- The miller's horse, which the player can ride. The interaction key dismounts, and so do actions that need the hero on foot.

local fight = require "game.fight"
local locomotion = require "game.locomotion"
local interpolation = require "game.interpolation"
local hero = require "game.hero"
local interactions = require "game.interactions"
local movement_input = require "game.movement_input"
local scenes = require "scene.scenes"
local server = require "net.server"

-- The position of the horse's stable (x, y, z) and the horse's yaw there.
local stable = { 158.5, 0, 107, 250 }

-- The entity id of the hero's horse. It is negative, since those of the server are not.
local id = -20

-- The hero's distance from the horse after dismounting, in metres.
local dismountDistance = 1

-- Seconds after mounting in which the prompt for dismounting is shown also while the hero rides. The key works longer.
local promptSeconds = 5

-- The distance from the hero at which a horse without a rider returns to its stable, in metres.
local returnDistance = 70

-- The hero's horse, whether it has left its stable, and when the hero mounted.
local horse, isAway, since

-- Whether the hero is mounting. A skill or a defeat cancels that.
local isMounting = false

local riding = {}

local function mount()
  local body, entity = hero.body, horse.entity
  -- Not before the hit of a skill, which the hero uses on foot.
  if isMounting or Time.GameTime < (body.strikesAt or 0) then return end
  isMounting = true
  local x, y, z, yaw = entity:GetCurrentPositionXYZ()
  body.entity:StopMove()
  body.entity.isSliding = true
  body.entity:SetAnimatorTrigger("jump", true)
  interpolation.start(body, { x = x, y = y, z = z, yaw = yaw }, locomotion.mountSeconds)
  server.send("Act", { action = "mount" })
  entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(locomotion.mountSeconds))
    local isDone = isMounting and hero.body == body and body.gait == "ON_FOOT"
    isMounting = false
    if not isDone then return end
    movement_input.stop()
    body.horse, isAway, since = horse, true, Time.GameTime
    locomotion.setGait(body, "RIDING")
  end)
end

function riding.dismount()
  if hero.body.gait == "RIDING" then locomotion.setGait(hero.body, "ON_FOOT") end
end

--- Moves the hero from the horse to a side without an obstacle.
local function stepAside()
  local body = hero.body
  local at, right = horse.entity:GetClientPos(), horse.entity.positionAgent.Right
  for _, side in ipairs { -dismountDistance, dismountDistance } do
    local place = at + right * side
    if body.entity:CheckCanMoveTo(at, place) then
      return body:teleport { x = place.X, y = place.Y, z = place.Z, yaw = body.entity.positionAgent.EulerAngles.Y }
    end
  end
end

local function sendHome()
  isAway = false
  horse:teleport { x = stable[1], y = stable[2], z = stable[3], yaw = stable[4] }
end

--- Returns the action for dismounting, with a prompt where the player needs one: on touch screens there is no key, and a player who has
--- stopped may want to dismount by a click.
local function offerGround()
  if hero.body.gait ~= "RIDING" then return end
  local isShown = EventSystem.Current.IsByTouch or Time.GameTime < since + promptSeconds or not hero.body.entity:Moving()
  return isShown and "Get off the horse" or nil, riding.dismount
end

local function offerHorse(at)
  if not horse or not horse.entity or hero.body.gait == "FLYING" then return end
  local distance = Vector3.Distance(at, horse.entity:GetClientPos())
  if distance < interactions.reach then return "Ride the miller's horse", mount, horse end
  if isAway and distance > returnDistance then sendHome() end
end

--- Removes the horse from which another player has dismounted: after a second if he is in the water, otherwise when he is more than
--- returnDistance away from it. His own client returns it to its stable.
local function removeLeftHorse(body)
  local left = body.horse
  left.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(1))
    local isInWater = body.entity.isSwimming
    while not isInWater and not left.rider and Vector3.Distance(body.entity:GetClientPos(), left.entity:GetClientPos()) < returnDistance do
      coroutine.yield(WaitSeconds(1))
    end
    if left.rider then return end
    body.horse = nil
    left:destroy()
  end)
end

function riding.start()
  scenes.ready:Add(function(name)
    horse, isAway, isMounting = name == "world" and locomotion.createHorse(id, stable) or nil, false, false
  end)
  fight.castStarting:Add(function(body)
    if body ~= hero.body then return end
    isMounting = false
    riding.dismount()
  end)
  fight.defeated:Add(function(body)
    if body ~= hero.body or not isMounting then return end
    isMounting = false
    -- Below the horse, friends would hardly see him.
    stepAside()
  end)
  hero.swimmingChanged:Add(function(swims)
    if not swims or hero.body.gait ~= "RIDING" then return end
    locomotion.setGait(hero.body, "ON_FOOT")
    sendHome()
  end)

  -- The horse belongs to the hero only while he rides it.
  locomotion.changed:Add(function(body)
    if body.gait == "RIDING" or not body.horse then return end
    if body ~= hero.body then return removeLeftHorse(body) end
    body.horse = nil
    -- Also after a defeat: below the horse, friends would hardly see him. In the water, the horse leaves, and wings carry him off it.
    if body.gait == "ON_FOOT" and not body.isSwimming then stepAside() end
  end)
  interactions.add(offerGround)
end

--- Adds the interaction for mounting the horse. Called last, so that others have priority: the horse may stand beside their objects.
function riding.addHorseInteraction()
  interactions.add(offerHorse)
end

return riding
