-- The camera modes, by the number in "CAMERA_CHANGE_MODE". docs/messages.md lists the subscribers.
-- Angles are in degrees: pitch, yaw and roll.

-- How far the camera turns when the player drags with the mouse or a finger, in degrees per pixel.
local sensitivity = { pitchSensitivity = -0.2, yawSensitivity = 0.25 }

local function view(realTargetY, data)
  for key, value in pairs(sensitivity) do data[key] = value end
  return { realTargetY = realTargetY, cameraData = data }
end

return {
  -- 0: a portrait of the hero.
  view(1.5, {
    id = 1003, FOV = 42, defaultAngle = { 8, 0, 0 }, minPitch = -15, maxPitch = 45,
    minDistance = 1.5, maxDistance = 8, defaultDistance = 2, nearModeDefaultDistance = 1.8, nearModeMaxDistance = 6,
  }),

  -- 1: wide.
  view(1.5, {
    id = 1003, FOV = 46, defaultAngle = { 9, 0, 0 }, minPitch = -20, maxPitch = 70,
    minDistance = 3, maxDistance = 14, defaultDistance = 6.2,
  }),

  -- 2: from above.
  view(1, {
    id = 1002, FOV = 40, defaultAngle = { 52, 0, 0 }, changeAngle = { 52, 0, 0 }, minPitch = 35, maxPitch = 75,
    minDistance = 8, maxDistance = 24, defaultDistance = 17,
  }),

  -- 3: a portrait for upright screens.
  view(1.4, {
    id = 1001, FOV = 34, defaultAngle = { 6, 0, 0 }, minPitch = -10, maxPitch = 40,
    minDistance = 2.5, maxDistance = 8, defaultDistance = 5, curveDistance = 8,
  }),
}
