-- What grows around the camera. The map shows it where it is told that the camera is.

local messages = require "core.messages"

-- Seconds between two looks.
local interval = 0.25

local ground = {}
local camera
local next = 0

local function look()
  if Time.RealTime < next then return end
  next = Time.RealTime + interval
  if not camera or not alive(camera) then
    local object = GameObject.FindWithTag "MainCamera"
    camera = object and object.Transform
  end
  if not camera then return end
  local at = camera.Position
  messages.send("UPDATE_CAMERA_POS", { pos = { at.X, at.Y, at.Z, 0 } })
end

function ground.start()
  OnFrame:Add(look)
end

return ground
