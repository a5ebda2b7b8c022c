-- The player's hero. The server sends his spawn point, and receives his position.

local actor = require "game.actor"
local locomotion = require "game.locomotion"
local interpolation = require "game.interpolation"
local movement_input = require "game.movement_input"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"
local wardrobe = require "game.wardrobe"

-- The minimum time between two reports of the hero's position to the server, in seconds.
local reportInterval = 0.2

local Hero = actor.kind()
Hero.isMainPlayer = true

--- The speeds of running, swimming and riding, in m/s.
Hero.run, Hero.swim, Hero.ride = 5, 2.6, 9

local hero = {
  --- The methods and defaults that the hero's table inherits, from actor.kind.
  Hero = Hero,

  --- The hero's table, or nil when he is not in the world.
  body = nil,

  --- The hero's position when he last left a scene; nil before.
  lastPlace = nil,

  --- Raised when the player presses the jump key while the hero is in the air, also in flight.
  jumpedInAir = Event(),

  --- Raised when the hero enters or leaves the water; with whether he swims.
  swimmingChanged = Event(),
}

-- The smallest turn, in degrees, and the smallest change of height, in metres, that are reported to the server while the hero stands.
local minTurn, minRise = 5, 0.05

-- The speed in m/s below which the hero counts as standing: an obstacle holds him, and he has no run animation.
local minSpeed = 0.5

-- The height above the ground, in metres, from which on the hero counts as standing on a roof.
local minRoofHeight = 0.2

-- What was last reported to the server: the hero's position, heading, time, speed and gait, and whether he fell or dived. The position is nil
-- until the server has placed the hero. Nothing is reported before.
local last, lastYaw, lastTime, speed, gait, wasFalling, wasDiving

-- The hero's horizontal position in the last frame.
local lastX, lastZ

-- When the hero last stood still, so that the first report of a movement has its full speed.
local restedAt = 0

--- Returns the hero's position as a Vector3. Only valid while there is a hero.
function hero.place()
  return hero.body.entity:GetClientPos()
end

--- Teleports the hero to a place that the server has sent, with a yaw, and turns the camera behind him. If he follows a path, he goes on to its
--- destination. The server moves him back from other places that are too far away to run there.
function hero.teleport(place)
  interpolation.stop(hero.body)
  movement_input.halt()
  hero.body:teleport(place)
  hero.body.entity:SetCameraPosition({ y = place.yaw }, true)
  -- If the height of the ground differs from that of the server, the next report corrects it.
  last, lastYaw = Vector3(place.x, place.y, place.z), place.yaw
end

--- Moves the hero to a position, a Vector3, as a click on the ground does.
function hero.goTo(place)
  movement_input.halt()
  hero.body:checkMoveState(true, place)
  hero.body.entity:NaviTo { place.X, place.Y, place.Z, 0 }
end

movement_input.startPath = hero.goTo

--- Lets the hero jump, unless he is in the water or defeated. In mid-air, raises jumpedInAir instead.
function hero.jump()
  local body = hero.body
  if body.isDown or body.entity.isSwimming then return end
  if body.entity:IsJumping() or body.entity.isFreeFall or body.entity.isFly then return hero.jumpedInAir:Run() end
  body:jump()
  body.hasJumped = true
  server.send("Act", { action = "jump" })
end

--- Spawns the hero at a position, with the id 0 until the server sends his real one.
function hero.create(at)
  local body = { id = 0, position = { at.X, at.Y, at.Z, 0 } }
  wardrobe.dress(body, wardrobe.own())
  hero.body = actor.create("Player", body, Hero)
  hero.body:setSpeed(Hero.run)
  last, lastYaw, lastTime, speed = nil, 0, Time.UnscaledTime, 0
  movement_input.setEntity(hero.body.entity)
end

-- ---- Called by the client's motor ----

local function fastest(self)
  return self.isSwimming and self.swim or self.isRide and self.ride or self.run
end

--- Whether the hero accepts movement input. He doesn't during a leap or while mounting. Also sets his speed from movement_input.pace.
function Hero:canStickMove()
  if interpolation.isOn(self) then return false end
  self:setSpeed(fastest(self) * movement_input.pace)
  return true
end

--- Called when the hero enters or leaves the water. Raises swimmingChanged.
function Hero:setSwim(swims)
  getmetatable(Hero).setSwim(self, swims)
  self.isSwimming = swims
  hero.swimmingChanged:Run(swims)
end

--- Plays the sound of landing, unless the jump has ended in mid-air, for example because the wings were opened.
function Hero:onJumpEnd()
  self.hasJumped = false
  local at = self.entity:GetClientPos()
  if at.Y - self.entity:GetMapHeight(at.X, at.Y, at.Z) < 0.1 then self:sound "People/Land" end
end

function Hero:canStickFly()
  return true
end

--- Called when the player clicks a point on the ground. Returns whether the client may look for a path to it, which is always true.
--- Sets the hero to his full speed. In the water, where no path begins, he moves straight towards the point.
function Hero:checkMoveState(_, point)
  self:setSpeed(fastest(self))
  if point then movement_input.headFor(point) end
  return true
end

--- Returns the settings for damage numbers. collisionY is the distance by which a new number pushes recent ones up, in units of the interface.
function Hero:getDamageNumberConfig()
  return { collisionY = 34 }
end

function Hero:destroy()
  movement_input.setEntity(nil)
  hero.lastPlace, hero.body = hero.place(), nil
  getmetatable(Hero).destroy(self)
end

-- ---- Reports to the server ----

--- Returns the hero's position and heading as the server needs them: x, y, z and yaw.
local function placeToReport()
  local body = hero.body
  local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
  -- The other clients play the jump itself, so they need the ground below it; or the roof from which it rises, which the height map lacks.
  if body.entity:IsJumping() and body.hasJumped and not body.isDown then
    local ground, isOnRoof = body.entity:GetMapHeight(x, y, z), last.Y - body.entity:GetMapHeight(last.X, last.Y, last.Z) > minRoofHeight
    y = isOnRoof and math.max(ground, math.min(y, last.Y)) or ground
  end
  return x, y, z, yaw
end

--- Reports the hero's position at the hit of a creature's skill, which may have missed him. Takes the creature's id.
function hero.reportHitSeen(creature)
  if not last or hero.body.isDown then return end
  local x, y, z, yaw = placeToReport()
  server.send("HitSeen", { character = creature, place = { x = x, y = y, z = z, yaw = yaw } })
end

--- Sends the hero's position, speed and gait, unless nothing has changed. After a defeat, sends only one more position: where he lies. The
--- server accepts no others until he is revived.
local function sendPosition()
  local body, now = hero.body, Time.UnscaledTime
  if not body or not last then return end
  local entity = body.entity
  local x, y, z, yaw = placeToReport()
  local isStanding = x == lastX and z == lastZ
  lastX, lastZ = x, z
  local isFalling, isDiving = entity.isFreeFall or entity:IsJumping() and not body.hasJumped, entity.isFlyBoost
  -- A change that other clients have to animate is reported at once. Otherwise, they would let a hero who has stopped run on.
  local isUrgent = not body.isDown and (isStanding and speed > 0 or isFalling ~= wasFalling or isDiving ~= wasDiving or gait ~= body.gait)
  if now - lastTime < reportInterval and not isUrgent then return end
  if body.isDown then
    -- Not yet while he is still falling from the air.
    if not gait or entity:IsJumping() or entity.isFreeFall then return end
    server.send("Stop", { place = { x = x, y = y, z = z, yaw = yaw }, is_down = true })
    gait = nil
    return
  end

  local distance = math.sqrt((x - last.X) ^ 2 + (z - last.Z) ^ 2)
  local isTurned = math.abs((yaw - lastYaw + 540) % 360 - 180) > minTurn
  if distance < 0.01 and speed == 0 and not isUrgent and math.abs(y - last.Y) < minRise and not isTurned then
    restedAt = now
    return
  end
  speed = (isStanding or distance < 0.01) and 0 or distance / (now - math.max(lastTime, restedAt))
  if speed < minSpeed then speed = 0 end
  last, lastYaw, lastTime, gait, wasFalling, wasDiving = Vector3(x, y, z), yaw, now, body.gait, isFalling, isDiving
  local place, gaitNumber = { x = x, y = y, z = z, yaw = yaw }, locomotion.numbers[gait]
  if speed == 0 then
    server.send("Stop", { place = place, gait = gaitNumber, is_falling = isFalling })
  else
    server.send("Move", { place = place, speed = speed, gait = gaitNumber, is_falling = isFalling, is_diving = isDiving })
  end
end

--- Changes the hero's id: to the one that the server uses for him, or to 0 until the server has sent it.
local function setId(id)
  local body = hero.body
  actor.all[body.id] = nil
  body.id = id
  actor.all[id] = body
  body.entity:RefreshTriggerView()
end

function hero.start()
  -- When the hero spawned, there was no ground yet.
  scenes.ready:Add(function()
    if hero.body then hero.body.entity:ClientCheckHeight() end
  end)
  -- After a restart of the server, the hero's old id may belong to another player.
  session.accepted:Add(function()
    if hero.body then setId(0) end
  end)
  session.entered:Add(function(world)
    setId(world.self.id)
    -- In the vaults, the server only has the position that this client reported last, and the hero may have moved on since.
    if scenes.name ~= "vaults" or not last then hero.teleport(world.self.place) end
    -- Forgets the last reported gait, so that sendPosition reports it and the height of the ground to the new connection.
    gait = nil
  end)
  -- The server has rejected a position: go back to the last valid one. After a defeat, this only answers a report that was already on its
  -- way.
  session.on("Stop", function(message)
    local body = hero.body
    if body and message.character == body.id and not body.isDown then hero.teleport(message.place) end
  end)
  OnFrame:Add(sendPosition)
end

return hero
