-- Cutscenes in the game's scenes: the camera moves through a list of shots, with the interface hidden. Escape skips them.

local hero = require "game.hero"
local hud = require "ui.hud"
local keys = require "core.keys"
local scenes = require "scene.scenes"
local movement_input = require "game.movement_input"

local stage = KX.AppFacade.cutsceneManager

local cutscenes = {
  --- Whether a cutscene is playing.
  isOn = false,
}

-- The shots of the current cutscene, the index and the start time of the current shot, and the callback for the end of the cutscene.
local shots, number, since, done

--- Returns the pitch, yaw and roll, in degrees, of a camera that looks from one position at another.
local function anglesTowards(from, to)
  local x, y, z = to.X - from.X, to.Y - from.Y, to.Z - from.Z
  return { math.deg(math.atan(-y, math.sqrt(x * x + z * z))), math.deg(math.atan(x, z)), 0 }
end

--- Moves the camera to its position in a shot at a progress from 0 to 1, with smooth acceleration at both ends.
local function show(shot, progress)
  progress = progress * progress * (3 - 2 * progress)
  local place = Vector3.Lerp(shot.from, shot.to or shot.from, progress)
  stage:MoveCamera({ place.X, place.Y, place.Z }, anglesTowards(place, Vector3.Lerp(shot.at, shot.past or shot.at, progress)), shot.fov or 40)
end

local function begin(next)
  number, since = next, Time.GameTime
  local shot = shots[number]
  if shot.begins then shot.begins() end
  show(shot, 0)
end

local function update()
  local shot = shots[number]
  local progress = (Time.GameTime - since) / shot.seconds
  if keys.wasKeyPressed "Escape" then return cutscenes.stop() end
  if progress < 1 then return show(shot, progress) end
  if number == #shots then return cutscenes.stop() end
  begin(number + 1)
end

--- Plays a cutscene.
--- @param all the shots. In each, the camera moves "from" one position "to" another within some "seconds". The point that it looks at moves
--- from "at" to "past". The function "begins" is called at the start.
--- @param after called when the cutscene has ended or been skipped, but not when the scene changes during it
function cutscenes.play(name, all, after)
  cutscenes.stop()
  cutscenes.isOn, shots, done = true, all, after
  movement_input.stop()
  hud.hide()
  stage.cameraMode = KX.Manager.CutsceneCameraMode.PRESET
  stage:StartCutscene(name)
  begin(1)
  OnFrame:Add(update)
end

local function clear()
  cutscenes.isOn = false
  OnFrame:Remove(update)
  stage:EndCutscene ""
end

function cutscenes.stop()
  if not cutscenes.isOn then return end
  clear()
  hud.show()
  if done then done() end
end

-- A lost connection can end a cutscene by a change of the scene. Its callback isn't called then.
scenes.leaving:Add(function()
  if not cutscenes.isOn then return end
  clear()
  hud.isHidden = false
end)

return cutscenes
