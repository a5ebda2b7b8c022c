-- Sets up the camera modes, and the camera behind the hero when he spawns.

local actor = require "game.actor"
local messages = require "core.messages"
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

local camera_modes = {}

function camera_modes.start()
  -- Without this preference, the client keeps the camera fixed.
  if prefs.GetInt(mode, -1) == -1 then prefs.SetInt(mode, 0) end
  actor.spawned:Add(onCame)
  -- Leaving the portrait mode brings the camera back behind the hero.
  messages.on("OUT_NEAR_PREVIOUS_TWO", function() messages.send "OUT_NEAR_MODE" end)
end

return camera_modes
