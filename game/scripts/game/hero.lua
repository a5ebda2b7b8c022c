-- The player's own hero. The server says where he begins, and hears where he goes.

local actor = require "game.actor"
local gaits = require "game.gaits"
local gliding = require "game.gliding"
local steering = require "game.steering"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"
local wardrobe = require "game.wardrobe"

-- Seconds between two reports on the way.
local interval = 0.2

local Hero = actor.kind()
Hero.isMainPlayer = true

--- How fast he runs, swims and rides, in metres a second.
Hero.run, Hero.swim, Hero.ride = 5, 2.6, 9

local hero = {
  --- What his table inherits.
  Hero = Hero,

  --- His table, while he is there.
  body = nil,

  --- Where he was last in the scene before.
  left = nil,

  --- He comes into the space around something, or leaves it; with its number, and whether he is in it now.
  meets = Event(),

  --- He wants to jump where he stands on nothing.
  leapt = Event(),

  --- He gets into the water, or out; with whether he swims now.
  swims = Event(),
}

-- A turn of more than that is reported, in degrees, and a change of height, in metres.
local leastTurn, leastRise = 5, 0.05

-- What the server was told last.
local last, lastYaw, lastTime, speed, gait

--- Where he is.
function hero.place()
  return hero.body.entity:GetClientPos()
end

--- Puts him elsewhere at once, with the view behind him.
function hero.put(place)
  gliding.stop(hero.body)
  hero.body:put(place)
  hero.body.entity:SetCameraPosition({ y = place.yaw }, true)
  -- Where the ground is higher or lower than the server believes, the next report says so.
  last, lastYaw = Vector3(place.x, place.y, place.z), place.yaw
end

--- Jumps, unless he is in the water or has fallen. In the air his wings have a say.
function hero.jump()
  local body = hero.body
  if body.isDown or body.entity.isSwimming then return end
  if body.entity:IsJumping() or body.entity.isFreeFall or body.entity.isFly then return hero.leapt:Run() end
  body:jump()
  server.send("Act", { action = "jump" })
end

--- Makes him, where he waits for the server to say who he is. Until then his number is 0.
function hero.create(at)
  local body = { id = 0, position = { at.X, at.Y, at.Z, 0 } }
  wardrobe.dress(body, wardrobe.own())
  hero.body = actor.create("Player", body, Hero)
  hero.body:go(Hero.run)
  last, lastYaw, lastTime, speed = nil, 0, Time.RealTime, 0
  steering.lead(hero.body.entity)
end

-- ---- What the motor asks ----

local function fastest(self)
  return self.isSwimming and self.swim or self.isRide and self.ride or self.run
end

--- The stick says how fast. Nobody steers while a leap or the way into the saddle carries him.
function Hero:canStickMove()
  if gliding.isOn(self) then return false end
  self:go(fastest(self) * steering.pace)
  return true
end

--- He gets into the water, or out.
function Hero:setSwim(swims)
  getmetatable(Hero).setSwim(self, swims)
  self.isSwimming = swims
  hero.swims:Run(swims)
end

--- A jump also ends when wings open in the air.
function Hero:onJumpEnd()
  local at = self.entity:GetClientPos()
  if at.Y - self.entity:GetMapHeight(at.X, at.Y, at.Z) < 0.1 then self:sound "People/Land" end
end

function Hero:canStickFly()
  return true
end

function Hero:checkMoveState()
  self:go(fastest(self))
  return true
end

--- How far the numbers of quick blows climb over each other, in units of the interface.
function Hero:getDamageNumberConfig()
  return { collisionY = 34 }
end

function Hero:onTriggerEnter(id)
  hero.meets:Run(id, true)
end

function Hero:onTriggerExit(id)
  hero.meets:Run(id, false)
end

function Hero:destroy()
  steering.lead(nil)
  hero.left, hero.body = hero.place(), nil
  getmetatable(Hero).destroy(self)
end

-- ---- What the server hears ----

--- Reports his position, unless nothing has changed. Of a defeated hero the server accepts one report, of where he came to lie, and hears
--- where he is after a revive.
local function report()
  local body, now = hero.body, Time.RealTime
  if not body or not last or now - lastTime < interval then return end
  local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
  if body.isDown then
    -- He may still drop from the air.
    if not gait or body.entity:IsJumping() or body.entity.isFreeFall then return end
    server.send("Stop", { place = { x = x, y = y, z = z, yaw = yaw } })
    gait = nil
    return
  end

  -- The other clients play the jump itself, so they need the ground from which it rises.
  if body.entity:IsJumping() then y = math.max(body.entity:GetMapHeight(x, y, z), math.min(y, last.Y)) end
  local way = math.sqrt((x - last.X) ^ 2 + (z - last.Z) ^ 2)
  local isTurned = math.abs((yaw - lastYaw + 540) % 360 - 180) > leastTurn
  if way < 0.01 and speed == 0 and gait == body.gait and math.abs(y - last.Y) < leastRise and not isTurned then return end
  speed = way < 0.01 and 0 or way / (now - lastTime)
  last, lastYaw, lastTime, gait = Vector3(x, y, z), yaw, now, body.gait
  server.send(speed == 0 and "Stop" or "Move", { place = { x = x, y = y, z = z, yaw = yaw }, speed = speed > 0 and speed or nil, gait = gaits.numbers[gait] })
end

--- The server knows him by a number.
local function setId(id)
  local body = hero.body
  actor.all[body.id] = nil
  body.id = id
  actor.all[id] = body
  body.entity:RefreshTriggerView()
end

function hero.start()
  -- When he was made there was no ground yet.
  scenes.ready:Add(function()
    if hero.body then hero.body.entity:ClientCheckHeight() end
  end)
  -- A server that has begun anew may have given his number to a friend by now.
  session.accepted:Add(function()
    if hero.body then setId(0) end
  end)
  session.entered:Add(function(world)
    setId(world.self.id)
    hero.put(world.self.place)
    -- It knows neither how high the ground is there nor whether he rides.
    gait = nil
  end)
  -- The server does not believe that one could have come so far. After a defeat, this only answers a report that crossed the news of it.
  session.on("Stop", function(news)
    local body = hero.body
    if body and news.character == body.id and not body.isDown then hero.put(news.place) end
  end)
  OnFrame:Add(report)
end

return hero
