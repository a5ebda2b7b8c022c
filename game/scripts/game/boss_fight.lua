-- The boss fight of the vaults. A grate closes the hall behind the player until the boss is defeated or the defeated player respawns.

local actor = require "game.actor"
local combat_config = require "game.combat_config"
local effects = require "game.effects"
local evening = require "game.evening"
local fight = require "game.fight"
local hero = require "game.hero"
local hud = require "ui.hud"
local messages = require "core.messages"
local objects = require "core.objects"
local scenes = require "scene.scenes"
local session = require "game.session"
local cutscenes = require "game.cutscenes"
local vaults = require "game.vaults"

-- Half the side of the boss's hall, and the width of the strip behind its grate that doesn't count as inside, in metres.
local halfSize, doorMargin = 9.4, 1.6

-- Respawn points are at least this far from the middle of the boss's hall, in metres, so that the boss doesn't notice the player.
local safeDistance = 20

-- How far the grate of the boss's hall is lowered to open it, in metres, and its speed, in m/s.
local depth, grateSpeed = 3, 9

-- The duration of the slow motion after the final hit, in seconds of game time, which is slowed.
local lastBlowSeconds = 0.4

-- Seconds from the boss's defeat until it hits the floor, as in its animation.
local impactSeconds = 2

-- The maximum distance of a cutscene's camera from the middle of the boss's hall along x and z: there are fire bowls in the corners. And its
-- distance from the falling boss. In metres.
local cameraLimit, viewDistance = 7.8, 6.5

-- The length of the fallen boss in metres, and half the angle in degrees within which its fall would hit the hero. He then stands beside it,
-- at this distance and this angle to its heading.
local fallLength, fallAngle, besideDistance, besideAngle = 5.5, 70, 2.8, 115

-- Where the portal opens: its distance from the middle of the hall along the x axis, in metres.
local portalX = -7.5

local stage = KX.AppFacade.cutsceneManager

local boss_fight = {}

-- The transforms of the boss's hall and its grate. The hall is nil outside of the vaults.
local hall, grate

-- The player's respawn point: his last position at the safe distance from the boss's hall.
local refuge

-- Since the player entered the vaults: whether he has seen the boss, is fighting it, and has defeated it, and whether the
-- portal back to the valley is open.
local hasSeenIntro, isFighting, isBeaten, isPortalOpen

-- Whether the server hasn't yet answered which instance of the vaults the hero has entered.
local isArriving

local function place(x, y, z)
  local middle = hall.Position
  return Vector3(middle.X + x, middle.Y + y, middle.Z + z)
end

local function toPlace(spot, yaw)
  return { x = spot.X, y = spot.Y, z = spot.Z, yaw = yaw }
end

--- Enters the vaults on the server, at the hero's position: a new private instance without the boss, or after a disconnection the one that he
--- was in.
local function arrive()
  isArriving = true
  session.enterVaults(toPlace(hero.place(), hero.body.entity.positionAgent.EulerAngles.Y), refuge)
end

local function shake()
  stage:ShakeCamera(true, "roar")
  messages.send "SHOW_SCREEN_EFF_WAVE"
end

--- Plays the cutscene in which the boss wakes.
local function playIntro()
  local function roar()
    for _, body in pairs(actor.all) do
      if body.kind and body.kind.name == "keeper" then body.entity:PlaySkillAnim("rouse", 0.2, 1, false) end
    end
    shake()
  end
  cutscenes.play("keeper", {
    { seconds = 2.6, from = place(8.4, 2.2, 2.5), to = place(3, 2.8, 3.5), at = place(-5, 1.4, 0) },
    { seconds = 2.8, from = place(-1.2, 0.5, 2.2), to = place(-0.6, 0.7, 1.4), at = place(-5, 1.6, 0), past = place(-5, 2.4, 0), fov = 50, begins = roar },
  })
end

--- Closes the grate behind the player, has the server spawn the boss, and the first time plays the intro.
local function startFight()
  isFighting = true
  session.enterVaults(toPlace(hero.place(), 270), refuge, toPlace(place(-5, 0, 0), 90))
  if not hasSeenIntro then playIntro() end
  hasSeenIntro = true
end

--- Returns the middle of the boss's hall; nil outside of the vaults, during the boss fight and after the boss's defeat.
function boss_fight.lair()
  return hall and not isFighting and not isBeaten and hall.Position or nil
end

local function isInside(at)
  local middle = hall.Position
  return math.abs(at.X - middle.X) < halfSize - doorMargin and math.abs(at.Z - middle.Z) < halfSize
end

local function update(seconds)
  if not hero.body then return end
  if not isFighting and Vector3.Distance(hero.place(), hall.Position) > safeDistance then
    refuge.x, refuge.y, refuge.z, refuge.yaw = hero.body.entity:GetCurrentPositionXYZ()
  end
  if not isFighting and not isBeaten and not isArriving and not hero.body.isDown and isInside(hero.place()) then startFight() end
  local at = grate.LocalPosition
  local goal = isFighting and 0 or -depth
  if at.Y == goal then return end
  if at.Y == 0 or at.Y == -depth then Sounds.PlayOnce("event:/Fx/Things/Grate", grate.Position) end
  local step = math.max(-grateSpeed * seconds, math.min(grateSpeed * seconds, goal - at.Y))
  grate.LocalPosition = Vector3(at.X, at.Y + step, at.Z)
end

--- Returns the direction from the boss in which the camera shows its fall, as x and z: towards the hero, or if a wall is too near there,
--- towards the middle of the hall.
--- @param at the boss's position
local function findView(at)
  local middle, ahead = hall.Position, hero.place() - at
  local function normalize(x, z)
    local length = math.max(0.1, math.sqrt(x ^ 2 + z ^ 2))
    return x / length, z / length
  end
  local x, z = normalize(ahead.X, ahead.Z)
  local hasRoom = math.abs(at.X + x * viewDistance - middle.X) < cameraLimit and math.abs(at.Z + z * viewDistance - middle.Z) < cameraLimit
  if hasRoom then return x, z end
  return normalize(middle.X - at.X, middle.Z - at.Z)
end

--- Returns a position at a height above the floor, moved into the boss's hall if it is outside.
local function within(x, y, z)
  local middle = hall.Position
  local function limit(value, around) return math.max(around - cameraLimit, math.min(around + cameraLimit, value)) end
  return Vector3(limit(x, middle.X), middle.Y + y, limit(z, middle.Z))
end

--- Opens the portal back to the valley, unless it is open already.
local function openPortal()
  if isPortalOpen then return end
  isPortalOpen = true
  local at = place(portalX, 0, 0)
  vaults.openPortal(at, 90)
  effects.light(hero.body, at + Vector3(0, 1.6, 0))
end

--- Moves the hero beside the falling boss if he would be below it, on the side where he hides less of it from the camera.
--- @param at the boss's position
--- @param yaw its heading in degrees
--- @param eye the camera's position
local function stepAside(at, yaw, eye)
  local way = hero.place() - at
  local angle = math.abs((math.deg(math.atan(way.X, way.Z)) - yaw + 540) % 360 - 180)
  if hero.body.isDown or Vector3.Distance(hero.place(), at) > (angle < fallAngle and fallLength or besideDistance / 2) then return end
  local function beside(side)
    local heading = math.rad(yaw + besideAngle * side)
    return within(at.X + math.sin(heading) * besideDistance, 0, at.Z + math.cos(heading) * besideDistance)
  end
  -- Returns a measure of how far a position is from the line between the camera and the boss, to compare positions; 0 where the portal will open.
  local function offset(spot)
    if Vector3.Distance(spot, place(portalX, 0, 0)) < 1.5 then return 0 end
    return math.abs((eye.X - at.X) * (spot.Z - at.Z) - (eye.Z - at.Z) * (spot.X - at.X))
  end
  local left, right = beside(-1), beside(1)
  local spot = offset(left) > offset(right) and left or right
  hero.body:teleport(toPlace(spot, math.deg(math.atan(at.X - spot.X, at.Z - spot.Z))))
end

--- Plays the cutscene of the boss's fall: first from the floor in front of it, then from farther away, while it dissolves and the portal opens.
--- @param at the boss's position
--- @param yaw its heading in degrees
local function playFall(at, yaw)
  local x, z = findView(at)
  -- The camera is on the side that has more room.
  local middle = hall.Position
  local side = (middle.X - at.X) * z - (middle.Z - at.Z) * x > 0 and 1 or -1
  local function near(forward, aside, height) return within(at.X + x * forward + z * aside * side, height, at.Z + z * forward - x * aside * side) end
  cutscenes.play("fall", {
    { seconds = 2.4, from = near(4.4, 2.6, 0.7), to = near(3.6, 3, 0.5), at = near(0, 0, 1.9), past = near(0.6, 0, 0.8), fov = 46 },
    { seconds = 2.6, from = near(6.5, 3.5, 1.8), to = near(7.5, 3, 2.4), at = near(0.6, 0, 0.8), past = near(0, 0, 1.4), fov = 46 },
    { seconds = 2.4, from = place(0.5, 1.7, 2.6), to = place(-1.6, 1.6, 1.4), at = place(portalX, 1.6, 0), fov = 46, begins = openPortal },
  }, openPortal)
  -- The player doesn't notice it, since the camera has just moved.
  stepAside(at, yaw, near(4.4, 2.6, 0.7))
end

--- Handles the defeat of the boss: opens the grate, and shows its fall, first in slow motion.
local function onFall(body)
  if not hall or not body.kind or body.kind.name ~= "keeper" then return end
  isBeaten, isFighting = true, false
  local at, yaw = body.entity:GetClientPos(), body.entity.positionAgent.EulerAngles.Y
  hud.hide()
  messages.send("TIME_SCALE_MODE", { duration = lastBlowSeconds, timeScale = 0.25, position = { at.X, at.Y + 1.7, at.Z, 0 } })
  if not evening.isOpen() then hud.notify("The keeper has fallen, but the lanterns are out. Light them and beat him again to end the night", 8) end
  hero.body.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(lastBlowSeconds))
    while Time.TimeScale < 1 do coroutine.yield() end
    playFall(at, yaw)
    coroutine.yield(WaitSeconds(impactSeconds - lastBlowSeconds))
    if cutscenes.isOn then shake() end
  end)
end

--- Continues the boss fight after a reconnect if the boss is still there, and opens the portal if it has been defeated meanwhile.
local function onEntered(world)
  if not hall or not isArriving then return end
  isArriving = false
  local isBossHere = false
  for _, character in ipairs(world.near) do isBossHere = isBossHere or character.kind == combat_config.creatures.keeper.id end
  isFighting = isFighting and isBossHere and not world.is_boss_defeated
  if not world.is_boss_defeated or isBeaten then return end
  isBeaten = true
  openPortal()
end

--- Ends the boss fight when the hero is revived: alone in the vaults, he always respawns outside of the hall.
local function onRise(body)
  if hall and body == hero.body then isFighting = false end
end

function boss_fight.start()
  scenes.ready:Add(function(name)
    if name ~= "vaults" then return end
    hall = objects.find "Keeper's hall"
    grate = objects.child(hall, "Grate")
    refuge = toPlace(hero.place(), 0)
    hasSeenIntro, isFighting, isBeaten, isPortalOpen = false, false, false, false
    arrive()
    OnFrame:Add(update)
  end)
  scenes.leaving:Add(function()
    OnFrame:Remove(update)
    -- In case that the scene changes during the slow motion.
    if hall then hud.isHidden = false end
    hall = nil
  end)
  session.accepted:Add(function()
    if hall then arrive() end
  end)
  session.entered:Add(onEntered)
  fight.defeated:Add(onFall)
  fight.revived:Add(onRise)
end

return boss_fight
