-- Sends the camera's position to the vegetation, which is shown only around it.

local messages = require "core.messages"

-- Seconds between two checks.
local interval = 0.25

-- The minimum movement of the camera, in metres, that is reported.
local step = 0.5

local vegetation = {}
local camera, told
local next = 0

-- Reused for all messages: the client wraps every new table in an object of its own.
local news = { pos = { 0, 0, 0, 0 } }

local function look()
  if Time.RealTime < next then return end
  next = Time.RealTime + interval
  if not camera or not alive(camera) then
    local object = GameObject.FindWithTag "MainCamera"
    camera, told = object and object.Transform, nil
  end
  if not camera then return end
  local at = camera.Position
  if told and math.abs(at.X - told.X) + math.abs(at.Y - told.Y) + math.abs(at.Z - told.Z) < step then return end
  told = at
  news.pos[1], news.pos[2], news.pos[3] = at.X, at.Y, at.Z
  messages.send("UPDATE_CAMERA_POS", news)
end

function vegetation.start()
  OnFrame:Add(look)
end

return vegetation
