-- The loading screen between two scenes. It looks like the launcher, so that the start is one continuous picture.

local boxes = require "ui.boxes"
local hero = require "game.hero"
local panels = require "ui.panels"
local parts = require "ui.parts"
local scenes = require "scene.scenes"

local loading = {
  --- Whether the loading screen is open, also while it fades out.
  isOpen = false,
}
local view, group, bar, fadeRoutine

-- The maximum time to wait for the hero's position from the server, in seconds.
local maxWait = 2

-- The duration of the loading screen's fade-out, in seconds.
local fadeSeconds = 0.5

local function show()
  bar.Value = scenes.progress()
  -- Moves the picture with the pointer, as the tilt of a mobile device does.
  InputFeed.Turn(Quaternion.Identity, Vector3(0.25 - 0.5 * Mouse.Position.X / Screen.Width, -0.5, 0))
end

--- Whether the hero still waits for his position from the server. Not while a message box is open, such as that for a lost connection.
local function isAwaited()
  return not boxes.isAnyOpen() and (scenes.name == "world" or scenes.name == "vaults") and hero.body and hero.body.id == 0
end

local function stay()
  if fadeRoutine then fadeRoutine:Stop() end
  fadeRoutine = nil
end

local function uncover()
  stay()
  OnFrame:Remove(show)
  InputFeed.Turn(Quaternion.Identity, Vector3.Zero)
  local deadline = Time.RealTime + maxWait
  -- Runs the fade-out as a routine of the UI manager: a routine of the panel would end when the interface is hidden, and the panel would
  -- stay open.
  fadeRoutine = KX.AppFacade.uiManager:StartRoutine(function()
    while isAwaited() and Time.RealTime < deadline do coroutine.yield() end
    -- The first frames of a new scene take long, and would skip the fade-out.
    for _ = 1, 3 do coroutine.yield() end
    local start = Time.UnscaledTime
    while group.Alpha > 0 do
      coroutine.yield()
      group.Alpha = math.max(0, 1 - (Time.UnscaledTime - start) / fadeSeconds)
    end
    panels.close(view)
  end)
end

--- Covers the screen and shows the loading progress. Ends a fade-out that has already begun.
local function cover()
  stay()
  group.Alpha = 1
  OnFrame:Remove(show)
  OnFrame:Add(show)
end

function loading.onCreate(panel)
  loading.isOpen = true
  view, group, bar = panel, panel:GetComponent(CanvasGroup), parts.get(panel, "ProgressBar", Slider)
  cover()
  scenes.leaving:Add(cover)
  scenes.ready:Add(uncover)
  scenes.failed:Add(uncover)
end

function loading.onDestroy()
  loading.isOpen = false
  stay()
  OnFrame:Remove(show)
  scenes.leaving:Remove(cover)
  scenes.ready:Remove(uncover)
  scenes.failed:Remove(uncover)
end

return loading
