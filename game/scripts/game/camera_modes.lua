-- Sets up the camera modes, and the camera behind the hero when he spawns and after the portrait mode.

local actor = require "game.actor"
local hero = require "game.hero"
local locomotion = require "game.locomotion"
local messages = require "core.messages"
local views = require "cfg.views"

local prefs = KX.Utility.PrefsUtil
local mode, first = "cameraMode", 1

-- The settings of the first mode, in which the hero spawns.
local wide = views[first + 1].cameraData

local function onCame(body)
  if not body.isMainPlayer then return end
  messages.send("CAMERA_MODE_DATA_SET", views)
  local _, _, _, yaw = body.entity:GetCurrentPositionXYZ()
  messages.send("CAMERA_SET_POSTION", { immediate = true, angle = { wide.defaultAngle[1], yaw, 0 }, distance = wide.defaultDistance })
end

--- Called when the portrait mode ends: turns the camera behind the hero. In flight, he follows the camera, so that it must be there at once.
function hero.Hero:onExitCloseShot()
  local _, _, _, yaw = self.entity:GetCurrentPositionXYZ()
  self.entity:SetCameraPosition({ y = yaw, w = wide.defaultDistance }, self.gait == "FLYING")
end

local camera_modes = {}

function camera_modes.start()
  -- Without this preference, the client keeps the camera fixed.
  if prefs.GetInt(mode, -1) == -1 then prefs.SetInt(mode, 0) end
  actor.spawned:Add(onCame)
  -- Zooming in starts the portrait mode only on foot.
  locomotion.changed:Add(function(body)
    if body.isMainPlayer then messages.send("CAMERA_FORBID_TOUCH_CHANGE_MODE", body.gait ~= "ON_FOOT") end
  end)
  messages.on("OUT_NEAR_PREVIOUS_TWO", function() messages.send "OUT_NEAR_MODE" end)
end

return camera_modes
