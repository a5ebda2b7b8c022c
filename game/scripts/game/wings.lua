-- The watchman's wings. They carry nobody up, but far from wherever one jumps: jump again in the air to spread them.

local gaits = require "game.gaits"
local hero = require "game.hero"
local steering = require "game.steering"

-- So much has to be below him to spread them, in metres.
local room = 0.5

-- So low they have brought him down, in metres.
local low = 0.8

-- The first beat of the wings lifts him so fast, in metres a second, and for so many seconds.
local lift = 4.5
local beat = 0.8

-- Whoever gets no further before a wall or on a roof folds them, in seconds.
local patience = 1

-- How fast he glides on level wings, in metres a second; how much faster straight down, and how fast at most.
local pace = 8
local dive = 12
local fastest = 13

-- How fast he sinks, in metres a second.
local sink = 1.4

-- From this pace on the picture is drawn out.
local rush = 11.5

-- Nobody lands hard.
local gravity = 12

local wings = {
  --- They are spread, or folded again.
  changed = Event(),
}

-- Told in each frame: one table does for all.
local sinking, speed = { verticalFlyMax = sink, verticalFlySpeedUp = 5 }, {}
-- Who is on wings, since when, and whether he dives.
local entity, since, dives

-- Where he last got further, and when.
local reached, reachedAt

-- His shadow, and the sun that throws it, if there is one.
local shadow, sun

--- Draws the picture out, or no longer.
local function blur(wanted)
  if dives == wanted then return end
  dives = wanted
  local eye = GameObject.FindWithTag "MainCamera"
  local effects = eye and eye.Transform.Parent:GetComponent(KX.Game.CameraEffectView)
  if not effects then return end
  if wanted then effects:PlayRadialBlurLoop "rush" else effects:KillRadialBlurLoop() end
end

--- Lets his shadow fall on the land as the sun shines.
local function throwShadow()
  if not sun then return end
  local at, way = entity:GetClientPos(), sun.Forward
  shadow:SetPositionAndRotation(Vector3(at.X - 5 * way.X, at.Y + 1 - 5 * way.Y, at.Z - 5 * way.Z), sun.Rotation)
end

--- Whether he is still the hero, and not left behind in another scene.
local function isThere()
  return hero.body ~= nil and hero.body.entity == entity
end

local function height()
  local at = entity:GetClientPos()
  return at.Y - entity:GetMapHeight(at.X, at.Y, at.Z)
end

function wings.fold()
  if not entity then return end
  local flyer, stays = entity, isThere()
  entity = nil
  blur(false)
  OnFrame:Remove(wings.glide)
  steering.fly(false)
  if not stays then return end
  shadow.GameObject:SetActive(false)
  gaits.take(hero.body, "ON_FOOT")
  if not flyer.isFreeFall then flyer:PlayJump(0, gravity) end
  wings.changed:Run(false)
end

--- Whether an obstacle has held him for too long.
local function isStuck()
  local at, now = entity:GetClientPos(), Time.GameTime
  if not reached or Vector3.Distance(at, reached) > 0.2 then reached, reachedAt = at, now end
  return now > reachedAt + patience
end

--- Who looks down gets faster, and who looks up soon can't any more.
function wings.glide()
  if not isThere() then return wings.fold() end
  throwShadow()
  if Time.GameTime > since + beat then
    if height() < low or isStuck() then return wings.fold() end
    entity:SetFlyProperty(sinking)
    entity:OnFlyUpDown(true, false)
  end
  local down = math.sin(math.rad((entity:GetCameraRatationAngle().X + 180) % 360 - 180))
  local wanted = math.max(2, math.min(fastest, pace + dive * down))
  speed.forwardFlyMax = wanted
  entity:SetFlyProperty(speed)
  blur(wanted > rush)
end

function wings.spread()
  local body = hero.body
  if entity or not body then return end
  entity = body.entity
  if height() < room then
    entity = nil
    return
  end
  if entity:IsJumping() then entity:OnJumpEnd() end
  entity:SetFlyProperty { forwardFlySpeedUp = 9, verticalFlyMax = lift, verticalFlySpeedUp = 20 }
  entity:SetFlyMode(KX.Entites.FlyMode.Gyro)
  entity:SetAutoForward(true)
  gaits.take(body, "FLYING")
  entity:OnFlyUpDown(true, true)
  since, reached = Time.GameTime, nil
  local light = GameObject.FindWithTag "MainLight"
  shadow, sun = entity.Transform:Find "Shadow below", light and light.Transform
  shadow.GameObject:SetActive(sun ~= nil)
  entity:SetCameraPosition({ x = 4 }, false)
  steering.fly(true)
  OnFrame:Add(wings.glide)
  wings.changed:Run(true)
end

function wings.start()
  -- A defeat in flight ends it, too.
  gaits.changed:Add(function(body)
    if body == hero.body and body.gait ~= "FLYING" then wings.fold() end
  end)
  hero.leapt:Add(function()
    if not entity then return wings.spread() end
    -- Who has run over the edge jumps twice in the air, as he was told.
    if Time.GameTime > since + beat then wings.fold() end
  end)
end

return wings
