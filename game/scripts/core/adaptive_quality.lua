-- Adaptive quality: chooses the highest render quality with a sufficient frame rate, unless the player has chosen one. 2 is the highest
-- level, 5 the lowest.

local scenes = require "scene.scenes"

local prefs = KX.Utility.PrefsUtil
local performance = KX.FrameworkFacade.perfManager
local quality = KX.Manager.RenderQuality

local adaptive_quality = {}

-- The preference that stores the current quality level for the next session.
local levelKey = "PACE_LEVEL"
local captureId = performance:NextInstanceId()

local function setLevel(level)
  quality.GlobalQualityLevel = level
  prefs.SetInt(levelKey, level)
  performance:ResetFrameCapture(captureId)
end

-- Seconds after a scene is ready in which the frame rate is not measured: code is still being compiled.
local settlingSeconds = 10

-- The last quality level that was too slow (1 for none), when it may be tried again, and the pause after the next failure, in seconds. It is
-- tried again because the machine may only have been busy. Each failure doubles the pause.
local failedLevel, retryTime, retryDelay = 1, 0, 30

local raiseLevel

local function lowerLevel()
  local level = quality.GlobalQualityLevel
  if level == 5 then return end
  failedLevel, retryTime, retryDelay = level, Time.RealTime + retryDelay, retryDelay * 2
  setLevel(level + 1)
end

local function canRaise()
  local higher = quality.GlobalQualityLevel - 1
  return higher > failedLevel or higher > 1 and Time.RealTime >= retryTime
end

--- Lowers the render quality when the frame rate over 8 seconds falls below 20 fps, and may try a higher one when it exceeds 42 fps.
local function adapt()
  performance:StartFrameCapture(captureId, 8, 20, 42, lowerLevel, function()
    if canRaise() then raiseLevel() end
  end)
end

--- Raises the render quality by one level every 2 seconds while the frame rate exceeds 42 fps. Lets adapt take over at the highest possible
--- level, or after lowering the quality by one level when the frame rate falls below 30 fps.
function raiseLevel()
  performance:StartFrameCapture(captureId, 2, 30, 42, function()
    lowerLevel()
    adapt()
  end, function()
    if not canRaise() then return adapt() end
    setLevel(quality.GlobalQualityLevel - 1)
  end)
end

--- Starts to adapt the render quality in a new scene, after the settling time.
local function begin()
  performance:StartFrameCapture(captureId, settlingSeconds, 0, 0, nil, function()
    if prefs.GetInt(levelKey, 0) == 0 then raiseLevel() else adapt() end
  end)
end

local function rest()
  performance:StopFrameCapture(captureId)
end

function adaptive_quality.start()
  if prefs.GetInt("performanceLevel", 0) ~= 0 or not quality.IsFree then return end
  quality.GlobalQualityLevel = prefs.GetInt(levelKey, quality.HasCard and 2 or 4)
  if quality.HasCard then prefs.SetInt(levelKey, quality.GlobalQualityLevel) end
  scenes.ready:Add(begin)
  scenes.leaving:Add(rest)
end

--- Stops adapting the render quality, since the player has chosen a level.
function adaptive_quality.stop()
  scenes.ready:Remove(begin)
  rest()
end

return adaptive_quality
