-- A puzzle in the vaults: a slab tilts under the hero's weight and rolls a ball. The ball in the hollow unlocks the chest.

local actor = require "game.actor"
local hero = require "game.hero"
local objects = require "core.objects"
local scenes = require "scene.scenes"

-- The radius of the tilting slab, in metres.
local radius = 2.4

-- The height of the tilting slab above the floor, in metres.
local height = 0.42

-- Degrees of tilt per metre between the hero and the slab's centre.
local tiltPerMetre = 5

-- The maximum tilt of the slab about each horizontal axis, in degrees.
local maxTilt = 9

-- The radius of the ball on the slab, in metres.
local ballRadius = 0.2

-- The ball's acceleration on the tilted slab, in m/s², divided by the sine of the tilt.
local slopeAcceleration = 7

-- The fraction of its speed that the ball keeps after rolling for a second.
local speedRetention = 0.55

-- The ball's restitution: its speed after bouncing off the kerb around the slab, as a fraction of its speed towards the kerb.
local bounce = 0.4

-- The maximum distance between the ball and the hollow in the slab, in metres, at which the ball is caught.
local catchDistance = 0.2

-- The maximum speed of the ball, in m/s, at which the hollow in the slab catches it.
local catchSpeed = 1.6

local balance_puzzle = {
  --- Called when the puzzle is solved: the hollow in the slab has caught the ball.
  onSolved = nil,
}

local Slab = actor.kind()

-- The slab's entity, the hollow's position on the slab, and whether the ball is in the hollow.
local slab, hollow, isSolved

-- The ball's position on the slab, its velocity there, and its rotation.
local x, z, vx, vz, turn

--- Called when the slab tilts: keeps a hero who stands on the slab on its surface.
function Slab:checkPlayerHeight()
  if hero.body and self.isLoaded then hero.body.entity:ClientCheckHeight() end
end

local function updateTilt()
  local at = hero.place() - slab.entity.positionAgent.Position
  slab.isLoaded = at.X ^ 2 + at.Z ^ 2 < radius ^ 2 and math.abs(at.Y) < 1.5
  if not slab.isLoaded then return end
  slab.entity.inclineX = math.max(-maxTilt, math.min(maxTilt, -tiltPerMetre * at.X))
  slab.entity.inclineY = math.max(-maxTilt, math.min(maxTilt, tiltPerMetre * at.Z))
end

local function moveBall(seconds)
  local tilt = slab.entity:GetCurrentIncline()
  local rest = speedRetention ^ seconds
  vx = (vx - slopeAcceleration * math.sin(math.rad(tilt.Z)) * seconds) * rest
  vz = (vz + slopeAcceleration * math.sin(math.rad(tilt.X)) * seconds) * rest
  x, z = x + vx * seconds, z + vz * seconds

  local distance, maxDistance = math.sqrt(x * x + z * z), radius - 0.16 - ballRadius
  if distance > maxDistance then
    local nx, nz = x / distance, z / distance
    local out = vx * nx + vz * nz
    x, z = nx * maxDistance, nz * maxDistance
    if out > 0 then vx, vz = vx - (1 + bounce) * out * nx, vz - (1 + bounce) * out * nz end
  end

  local speed = math.sqrt(vx * vx + vz * vz)
  if speed > 0.01 then
    local half = speed * seconds / ballRadius / 2
    local sine = math.sin(half) / speed
    turn = Quaternion(vz * sine, 0, -vx * sine, math.cos(half)) * turn
  end
  if (x - hollow.X) ^ 2 + (z - hollow.Z) ^ 2 < catchDistance ^ 2 and speed < catchSpeed then
    isSolved, x, z = true, hollow.X, hollow.Z
    objects.child(slab.entity.positionAgent, "Hollow/Glow").GameObject:SetActive(true)
    if balance_puzzle.onSolved then balance_puzzle.onSolved() end
  end
  slab.entity:SyncBallPosition(x, isSolved and ballRadius * 0.7 or ballRadius, z, turn.X, turn.Y, turn.Z, turn.W)
end

local function update(seconds)
  if not hero.body then return end
  updateTilt()
  if not isSolved then moveBall(math.min(seconds, 0.05)) end
end

function balance_puzzle.start()
  scenes.ready:Add(function(name)
    local place = name == "vaults" and GameObject.Find "Balance"
    if not place then return end
    local at = place.Transform.Position
    slab = actor.create("Terrace", { id = -40, position = { at.X, at.Y + height, at.Z, 0 }, inclineX = maxTilt }, Slab)
    slab.entity.positionAgent.Position = Vector3(at.X, at.Y + height, at.Z)
    slab.entity.SyncBall = objects.child(slab.entity.positionAgent, "Ball")
    hollow = objects.child(slab.entity.positionAgent, "Hollow").LocalPosition
    isSolved, x, z, vx, vz, turn = false, 1, 1, 0, 0, Quaternion.Identity
    OnFrame:Add(update)
  end)
  scenes.leaving:Add(function() OnFrame:Remove(update) end)
end

return balance_puzzle
