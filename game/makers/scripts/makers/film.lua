-- Makes the launcher's film: a slow flight over the valley at dawn. "tools/film" runs it.

local scenes = require "scene.scenes"
local sky = require "game.sky"

local seconds, rate = 8, 1

-- Where the camera is and where it looks, at the beginning and at the end.
local from = { place = Vector3(157, 14, 60), look = Vector3(150, 4, 125) }
local to = { place = Vector3(140, 9, 88), look = Vector3(128, 3, 150) }

local function mix(name, share)
  return Vector3.Lerp(from[name], to[name], share)
end

return function()
  scenes.ready:Add(function()
    local camera = GameObject.FindWithTag("MainCamera").Transform
    KX.AppFacade.uiManager.uiCamera.Enabled = false
    sky.hear { hour = 6.3, day_length = 0 }
    KX.Utility.FilmMaker.Make("valley", seconds, rate, function(share)
      camera.Position = mix("place", share)
      camera:LookAt(mix("look", share))
    end, KX.Utility.PUtil.QuitGame)
  end)
end
