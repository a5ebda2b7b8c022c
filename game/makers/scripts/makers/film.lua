-- Renders the launcher's background video: a slow camera flight over the valley at dawn. Run by "tools/film".

local scenes = require "scene.scenes"
local day_lighting = require "game.day_lighting"

local seconds, rate = 8, 20

-- The start (from) and the end (to) of the camera flight: the camera's position (place) and the point that it looks at (look).
local from = { place = Vector3(168, 19, 46), look = Vector3(150, 3, 120) }
local to = { place = Vector3(157, 8, 90), look = Vector3(143, 5, 140) }

-- Seconds before the camera flight begins, in which the lighting changes to dawn.
local loadingSeconds = 3

--- Interpolates the camera's position ("place") or the point that it looks at ("look"), with a smooth start and end.
--- @param progress 0 at the start of the flight, 1 at its end
local function cameraAt(name, progress)
  return Vector3.Lerp(from[name], to[name], progress * progress * (3 - 2 * progress))
end

local function shoot()
  for _, name in ipairs { "UICanvas", "DebugTool" } do GameObject.Find(name):SetActive(false) end
  local camera = GameObject.FindWithTag("MainCamera").Transform
  KX.Utility.FilmMaker.Make("valley", seconds, rate, function(progress)
    camera.Position = cameraAt("place", progress)
    camera:LookAt(cameraAt("look", progress))
  end, KX.Utility.PUtil.QuitGame)
end

return function()
  scenes.ready:Add(function()
    day_lighting.setTime { hour = 6.3, day_length = 0 }
    local start = Time.RealTime + loadingSeconds
    local function wait()
      if Time.RealTime < start then return end
      OnFrame:Remove(wait)
      shoot()
    end
    OnFrame:Add(wait)
  end)
end
