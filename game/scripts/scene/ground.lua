-- What grows around the camera. The map shows it where it is told that the camera is.

local messages = require "core.messages"

-- Seconds between two looks.
local interval = 0.25

-- Metres that the camera goes before anybody need know.
local step = 0.5

local ground = {}
local camera, told
local next = 0

-- Told again and again. The client knows every table that it gets by an object of its own, so one does for all.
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

function ground.start()
  OnFrame:Add(look)
end

return ground
