-- Adaptive quality: chooses the highest render quality with a sufficient frame rate, unless the player has chosen one. 2 is the highest
-- level, 5 the lowest.

local scenes = require "scene.scenes"

local prefs = KX.Utility.PrefsUtil
local performance = KX.FrameworkFacade.perfManager
local quality = KX.Manager.RenderQuality

local adaptive_quality = {}

-- The preference that stores the level found in an earlier session.
local known = "PACE_LEVEL"
local watch = performance:NextInstanceId()

local function take(level)
  quality.GlobalQualityLevel = level
  prefs.SetInt(known, level)
  performance:ResetFrameCapture(watch)
end

-- Seconds after a scene is ready in which the frame rate is not measured: code is still being compiled.
local settling = 10

-- The highest level that was too slow in this session. It is tried again after a pause, since the machine may only have been busy. Each
-- failure doubles the pause.
local tooMuch, retryTime, pause = 1, 0, 30

local climb

local function fall()
  local level = quality.GlobalQualityLevel
  if level == 5 then return end
  tooMuch, retryTime, pause = level, Time.RealTime + pause, pause * 2
  take(level + 1)
end

local function canRise()
  local higher = quality.GlobalQualityLevel - 1
  return higher > tooMuch or higher > 1 and Time.RealTime >= retryTime
end

--- Lowers the level whenever the frame rate stays below 20 for a while, and raises it again when frames leave time to spare.
local function keepUp()
  performance:StartFrameCapture(watch, 8, 20, 42, fall, function()
    if canRise() then climb() end
  end)
end

--- Raises the level step by step as long as frames leave time to spare, and takes back the step that makes them too slow.
function climb()
  performance:StartFrameCapture(watch, 2, 30, 42, function()
    fall()
    keepUp()
  end, function()
    if not canRise() then return keepUp() end
    take(quality.GlobalQualityLevel - 1)
  end)
end

--- Starts measuring when a scene is completely loaded: frames before that don't count.
local function begin()
  performance:StartFrameCapture(watch, settling, 0, 0, nil, function()
    if prefs.GetInt(known, 0) == 0 then climb() else keepUp() end
  end)
end

local function rest()
  performance:StopFrameCapture(watch)
end

function adaptive_quality.start()
  if prefs.GetInt("performanceLevel", 0) ~= 0 or not quality.IsFree then return end
  quality.GlobalQualityLevel = prefs.GetInt(known, quality.HasCard and 2 or 4)
  if quality.HasCard then prefs.SetInt(known, quality.GlobalQualityLevel) end
  scenes.ready:Add(begin)
  scenes.leaving:Add(rest)
end

--- Ends the adaptation: the player has chosen a level.
function adaptive_quality.stop()
  scenes.ready:Remove(begin)
  rest()
end

return adaptive_quality
