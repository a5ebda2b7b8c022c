-- Short films in the game itself: the camera goes from one shot to the next, and nothing else lies over the picture. Escape ends one.

local hud = require "ui.hud"
local keys = require "core.keys"
local scenes = require "scene.scenes"
local steering = require "game.steering"

local stage = KX.AppFacade.cutsceneManager

local staging = {
  --- Whether one is shown.
  isOn = false,
}

-- The shots that are shown, which one, since when, and what comes after them.
local shots, number, since, done

--- The angles at which one looks from one place to another.
local function face(from, to)
  local x, y, z = to.X - from.X, to.Y - from.Y, to.Z - from.Z
  return { math.deg(math.atan(-y, math.sqrt(x * x + z * z))), math.deg(math.atan(x, z)), 0 }
end

--- Each begins and ends softly.
local function show(shot, share)
  share = share * share * (3 - 2 * share)
  local place = Vector3.Lerp(shot.from, shot.to or shot.from, share)
  stage:MoveCamera({ place.X, place.Y, place.Z }, face(place, Vector3.Lerp(shot.at, shot.past or shot.at, share)), shot.fov or 40)
end

local function begin(next)
  number, since = next, Time.GameTime
  local shot = shots[number]
  if shot.begins then shot.begins() end
  show(shot, 0)
end

local function update()
  local shot = shots[number]
  local share = (Time.GameTime - since) / shot.seconds
  if keys.heard "Escape" then return staging.stop() end
  if share < 1 then return show(shot, share) end
  if number == #shots then return staging.stop() end
  begin(number + 1)
end

--- Shows some shots: from one place to another one, in so many seconds, looking "at" something and in the end "past" it. What
--- "begins" with a shot is called with it, and the last argument when all is over.
function staging.play(name, all, after)
  staging.stop()
  staging.isOn, shots, done = true, all, after
  steering.halt()
  hud.leave()
  stage.cameraMode = KX.Manager.CutsceneCameraMode.PRESET
  stage:StartCutscene(name)
  begin(1)
  OnFrame:Add(update)
end

local function clear()
  staging.isOn = false
  OnFrame:Remove(update)
  stage:EndCutscene ""
end

function staging.stop()
  if not staging.isOn then return end
  clear()
  hud.comeBack()
  if done then done() end
end

-- Whoever is cut off in the middle of one goes to another scene without it.
scenes.leaving:Add(function()
  if not staging.isOn then return end
  clear()
  hud.isAway = false
end)

return staging
