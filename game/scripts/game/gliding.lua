-- Carries bodies from where they are seen to where they shall be, a step each frame.

local actor = require "game.actor"

-- Who is on the way, and how far he has come.
local ways = {}

local gliding = {}

--- Leads a body to a place, such as { x = 152, y = 2, z = 118, yaw = 90 }.
--- @param most how far it goes on when no news come: 1 is there, 2 as far again
function gliding.start(body, place, seconds, most)
  local x, y, z, yaw = body.entity:GetCurrentPositionXYZ()
  ways[body] = {
    x = x, y = y, z = z, yaw = yaw, dx = place.x - x, dy = place.y - y, dz = place.z - z, turn = (place.yaw - yaw + 540) % 360 - 180,
    since = Time.GameTime, seconds = seconds, most = most or 1,
  }
end

--- Ends the interpolation of an entity where it is, and its run animation with it.
function gliding.stop(body)
  if not ways[body] then return end
  ways[body] = nil
  body.entity.isSliding = false
  body.entity:StopMove()
  if body.arrive then body:arrive() end
end

--- Whether a body is on the way.
function gliding.isOn(body)
  return ways[body] ~= nil
end

actor.left:Add(gliding.stop)

OnFrame:Add(function()
  local now = Time.GameTime
  for body, way in pairs(ways) do
    local share = math.min(way.most, (now - way.since) / way.seconds)
    body.entity:ServerMoveTo(way.x + way.dx * share, way.y + way.dy * share, way.z + way.dz * share, way.yaw + way.turn * math.min(1, share))
    if share == way.most then gliding.stop(body) end
  end
end)

return gliding
