-- Chooses how finely the world is drawn for players who have not: as high as the machine can hold. 2 is the highest level, 5 the lowest.

local scenes = require "scene.scenes"

local prefs = KX.Utility.PrefsUtil
local performance = KX.FrameworkFacade.perfManager
local quality = KX.Manager.RenderQuality

local pace = {}

-- What was found out in an earlier game.
local known = "PACE_LEVEL"
local watch = performance:NextInstanceId()

local function take(level)
  quality.GlobalQualityLevel = level
  prefs.SetInt(known, level)
  performance:ResetFrameCapture(watch)
end

-- The level that was one too many in this game.
local tooMuch = 1

local climb

local function fall()
  local level = quality.GlobalQualityLevel
  if level == 5 then return end
  tooMuch = level
  take(level + 1)
end

local function canRise()
  return quality.GlobalQualityLevel - 1 > tooMuch
end

--- Goes down a level whenever there are less than 20 pictures a second for a while. Whoever was only busy at the start gets his level back.
local function keepUp()
  performance:StartFrameCapture(watch, 8, 20, 50, fall, function()
    if canRise() then climb() end
  end)
end

--- Rises as long as there is time left. A level that the machine can't hold is one too many.
function climb()
  performance:StartFrameCapture(watch, 2, 30, 42, function()
    fall()
    keepUp()
  end, function()
    if not canRise() then return keepUp() end
    take(quality.GlobalQualityLevel - 1)
  end)
end

--- Only where a scene is wholly there do its frames count.
local function begin()
  if prefs.GetInt(known, 0) == 0 then climb() else keepUp() end
end

local function rest()
  performance:StopFrameCapture(watch)
end

function pace.start()
  if prefs.GetInt("performanceLevel", 0) ~= 0 or not quality.IsFree then return end
  quality.GlobalQualityLevel = prefs.GetInt(known, quality.HasCard and 2 or 4)
  if quality.HasCard then prefs.SetInt(known, quality.GlobalQualityLevel) end
  scenes.ready:Add(begin)
  scenes.leaving:Add(rest)
end

--- The player has chosen.
function pace.stop()
  scenes.ready:Remove(begin)
  rest()
end

return pace
