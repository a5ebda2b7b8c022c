-- Makes the launcher's film: a slow flight over the valley at dawn. "tools/film" runs it.

local scenes = require "scene.scenes"
local sky = require "game.sky"

local seconds, rate = 8, 20

-- Where the camera is and where it looks, at the beginning and at the end.
local from = { place = Vector3(168, 19, 46), look = Vector3(150, 3, 120) }
local to = { place = Vector3(157, 8, 90), look = Vector3(143, 5, 140) }

-- Seconds until the light of the hour is there, and the title has come.
local pause = 3

--- It sets off gently, and comes to rest.
local function mix(name, share)
  return Vector3.Lerp(from[name], to[name], share * share * (3 - 2 * share))
end

local function shoot()
  for _, name in ipairs { "UICanvas", "DebugTool" } do GameObject.Find(name):SetActive(false) end
  local camera = GameObject.FindWithTag("MainCamera").Transform
  KX.Utility.FilmMaker.Make("valley", seconds, rate, function(share)
    camera.Position = mix("place", share)
    camera:LookAt(mix("look", share))
  end, KX.Utility.PUtil.QuitGame)
end

return function()
  scenes.ready:Add(function()
    sky.hear { hour = 6.3, day_length = 0 }
    local start = Time.RealTime + pause
    local function wait()
      if Time.RealTime < start then return end
      OnFrame:Remove(wait)
      shoot()
    end
    OnFrame:Add(wait)
  end)
end
