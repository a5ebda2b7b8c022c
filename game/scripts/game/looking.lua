-- How the player looks at the world: with the hero come the views, and the camera stands behind him.

local actor = require "game.actor"
local messages = require "core.messages"
local staging = require "game.staging"
local views = require "cfg.views"

local prefs = KX.Utility.PrefsUtil
local mode, first = "cameraMode", 1

local function onCame(body)
  if not body.isMainPlayer then return end
  messages.send("CAMERA_MODE_DATA_SET", views)
  local _, _, _, yaw = body.entity:GetCurrentPositionXYZ()
  local wide = views[first + 1].cameraData
  messages.send("CAMERA_SET_POSTION", { immediate = true, angle = { wide.defaultAngle[1], yaw, 0 }, distance = wide.defaultDistance })
end

-- Somebody who comes so near to the eye would fill the picture, and is seen again when he is so far off, in metres. Seconds between two looks.
local near, off, interval = 1.4, 1.7, 0.1

-- Who isn't seen for that.
local hidden = {}
local next = 0

local function isBeforeEye(body, eye)
  local way = eye - body.entity:GetClientPos()
  return way.Y > -0.3 and way.Y < 2.2 and way.X ^ 2 + way.Z ^ 2 < (hidden[body] and off or near) ^ 2
end

local function clearView()
  if Time.RealTime < next then return end
  next = Time.RealTime + interval
  local camera = Camera.Main
  if not camera then return end
  local eye = camera.Transform.Position
  for _, body in pairs(actor.all) do
    if body.name and not body.kind and not body.isMainPlayer then
      local isHidden = not staging.isOn and isBeforeEye(body, eye) or nil
      if isHidden ~= hidden[body] then
        hidden[body] = isHidden
        body.entity:SetModelVisible(not isHidden)
      end
    end
  end
end

local looking = {}

function looking.start()
  -- The client holds the view until somebody lets the player turn it.
  if prefs.GetInt(mode, -1) == -1 then prefs.SetInt(mode, 0) end
  actor.came:Add(onCame)
  -- His body waits for somebody else.
  actor.left:Add(function(body)
    if hidden[body] then body.entity:SetModelVisible(true) end
    hidden[body] = nil
  end)
  OnFrame:Add(clearView)
  -- Whoever goes back from the hero's face is soon behind him again.
  messages.on("OUT_NEAR_PREVIOUS_TWO", function() messages.send "OUT_NEAR_MODE" end)
end

return looking
