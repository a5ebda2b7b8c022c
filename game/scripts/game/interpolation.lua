-- Interpolates entities towards a position, each frame: remote ones towards their last position from the server. If an update is late,
-- extrapolates beyond that position (dead reckoning).

local actor = require "game.actor"

-- The active interpolations by entity, and the new ones. These become active at the next update, since callbacks may start some during an
-- update.
local active, started = {}, {}

local interpolation = {}

local function progressOf(motion)
  return math.min(motion.maxProgress, (Time.GameTime - motion.since) / motion.seconds)
end

--- Moves an entity to a place, such as { x = 152, y = 2, z = 118, yaw = 90 }, within some seconds.
--- @param maxProgress where the movement ends, as a multiple of the distance to the place; 1 by default. With 2, the entity goes on beyond
--- the place, for the same distance again.
function interpolation.start(body, place, seconds, maxProgress)
  local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
  -- A jump sets the height until it ends. Then the entity is on the ground, so the interpolation leaves out the height of the jump.
  if body.entity:IsJumping() and not body.entity.isFly then
    local motion = started[body] or active[body]
    y = motion and motion.y + motion.dy * progressOf(motion) or place.y
  end
  started[body] = {
    x = x, y = y, z = z, yaw = yaw, dx = place.x - x, dy = place.y - y, dz = place.z - z, turn = (place.yaw - yaw + 540) % 360 - 180,
    since = Time.GameTime, seconds = seconds, maxProgress = maxProgress or 1,
  }
end

--- Turns an entity that is being interpolated to a yaw at once. It moves on to the same position.
function interpolation.turn(body, yaw)
  local motion = started[body] or active[body]
  if motion then motion.yaw, motion.turn = yaw, 0 end
end

--- Ends the interpolation of an entity at its current position, and its run animation with it. Then calls the entity's method "arrive", if
--- it has one. Does nothing if the entity isn't being interpolated.
function interpolation.stop(body)
  if not interpolation.isOn(body) then return end
  active[body], started[body] = nil, nil
  body.entity.isSliding = false
  body.entity:StopMove()
  if body.arrive then body:arrive() end
end

--- Whether an interpolation of the entity is active, or starts at the next update.
function interpolation.isOn(body)
  return active[body] ~= nil or started[body] ~= nil
end

actor.despawning:Add(interpolation.stop)

OnFrame:Add(function()
  -- Callbacks of a removed entity may have started one, too.
  for body, motion in pairs(started) do active[body], started[body] = body.entity and motion, nil end
  for body, motion in pairs(active) do
    local progress = progressOf(motion)
    body.entity:ServerMoveTo(motion.x + motion.dx * progress, motion.y + motion.dy * progress, motion.z + motion.dz * progress, motion.yaw + motion.turn * math.min(1, progress))
    if progress == motion.maxProgress and active[body] == motion and not started[body] then interpolation.stop(body) end
  end
end)

return interpolation
