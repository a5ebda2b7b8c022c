-- The slope of the ground. Models on four legs tilt with it, and so do effects that lie on the ground.

local actor = require "game.actor"

-- How fast a model tilts with the ground, as a fraction of the remaining angle per second.
local tiltSpeed = 8

-- The difference between the slopes of a model and of the ground, as rise per metre, below which a standing model isn't tilted any further.
local tolerance = 0.002

-- The fraction of the slope by which a model leans to the side: its feet are close together there, and animals keep upright.
local sideTilt = 0.4

local slopes = {}

--- Returns the slope of the ground from a position in a direction: its rise per metre, at most 1, since there may be a rock or a wall.
function slopes.towards(entity, x, y, z, yaw, distance)
  local angle = math.rad(yaw)
  local rise = entity:GetMapHeight(x + math.sin(angle) * distance, y, z + math.cos(angle) * distance) - entity:GetMapHeight(x, y, z)
  return math.max(-1, math.min(1, rise / distance))
end

--- Returns the mean slope of the ground around a position, from a distance behind it to the same distance ahead.
function slopes.around(entity, x, y, z, yaw, distance)
  return (slopes.towards(entity, x, y, z, yaw, distance) - slopes.towards(entity, x, y, z, yaw + 180, distance)) / 2
end

--- Returns the pitch, yaw and roll, in degrees, of an object that lies on the ground. Takes the slopes ahead of it and to its right.
function slopes.anglesOf(yaw, ahead, aside)
  return { -math.deg(math.atan(ahead)), yaw, math.deg(math.asin(aside / math.sqrt(1 + ahead ^ 2 + aside ^ 2))) }
end

--- Tilts the model of an entity on four legs with the ground below its feet.
local function tilt(body)
  local entity, slope = body.entity, body.slope
  local x, y, z, yaw = entity:GetCurrentPositionXYZ()
  -- Skips an animal that stands and has reached the slope of its place, as most do.
  if slope and slope.isReached and x == slope.x and y == slope.y and z == slope.z and yaw == slope.yaw then return end
  -- The slopes to the east and to the north, which don't change when the entity turns.
  local east, north = slopes.around(entity, x, y, z, 90, body.stance / 2), slopes.around(entity, x, y, z, 0, body.stance / 2)
  slope = slope or { east = east, north = north }
  slope.x, slope.y, slope.z, slope.yaw = x, y, z, yaw
  slope.isReached = math.abs(east - slope.east) + math.abs(north - slope.north) < tolerance
  local progress = 1 - math.exp(-tiltSpeed * Time.DeltaTime)
  slope.east, slope.north = slope.east + (east - slope.east) * progress, slope.north + (north - slope.north) * progress
  body.slope = slope
  local sine, cosine = math.sin(math.rad(yaw)), math.cos(math.rad(yaw))
  local ahead, aside = slope.east * sine + slope.north * cosine, slope.east * cosine - slope.north * sine
  entity.modelView.modelRoot.LocalEulerAngles = Vector3(table.unpack(slopes.anglesOf(0, ahead, aside * sideTilt)))
end

OnFrame:Add(function()
  for _, body in pairs(actor.all) do
    if body.stance then tilt(body) end
  end
end)

return slopes
