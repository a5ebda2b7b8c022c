-- Sends the camera's position to the vegetation, which is shown only around it.

local messages = require "core.messages"

-- Seconds between two checks whether the camera has moved and the vegetation needs its new position.
local interval = 0.25

-- The distance in metres that the camera must move before its position is sent to the vegetation again.
local minMovement = 0.5

local vegetation = {}
local camera, reported
local nextCheck = 0

-- The message with the camera's position. Reused, since the client wraps every new table in an object of its own.
local message = { pos = { 0, 0, 0, 0 } }

local function check()
  if Time.RealTime < nextCheck then return end
  nextCheck = Time.RealTime + interval
  if not camera or not alive(camera) then
    local object = GameObject.FindWithTag "MainCamera"
    camera, reported = object and object.Transform, nil
  end
  if not camera then return end
  local at = camera.Position
  if reported and math.abs(at.X - reported.X) + math.abs(at.Y - reported.Y) + math.abs(at.Z - reported.Z) < minMovement then return end
  reported = at
  message.pos[1], message.pos[2], message.pos[3] = at.X, at.Y, at.Z
  messages.send("UPDATE_CAMERA_POS", message)
end

function vegetation.start()
  OnFrame:Add(check)
end

return vegetation
