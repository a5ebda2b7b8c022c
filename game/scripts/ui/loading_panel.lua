-- Covers the screen between two scenes, and looks like the launcher, so that the start is one picture.

local boxes = require "ui.boxes"
local hero = require "game.hero"
local panels = require "ui.panels"
local parts = require "ui.parts"
local scenes = require "scene.scenes"

local loading = {
  --- Whether it lies over all that there is to see.
  isClosed = false,
}
local view, group, bar, leaving

-- Nobody waits longer for a server that doesn't answer, in seconds.
local longest = 2

-- So long it takes to disappear, in seconds.
local fading = 0.5

local function show()
  bar.Value = scenes.progress()
  -- A device that stands on a desk is tilted by the pointer.
  InputFeed.Turn(Quaternion.Identity, Vector3(0.25 - 0.5 * Mouse.Position.X / Screen.Width, -0.5, 0))
end

--- Whether the hero is still on his way. He is there when the server says so, with all that lies over the picture.
--- Whoever is asked something meanwhile, such as what to do without a server, has to see it.
local function isAwaited()
  return not boxes.isAnyOpen() and (scenes.name == "world" or scenes.name == "vaults") and hero.body and hero.body.id == 0
end

local function stay()
  if leaving then leaving:Stop() end
  leaving = nil
end

local function uncover()
  stay()
  OnFrame:Remove(show)
  InputFeed.Turn(Quaternion.Identity, Vector3.Zero)
  local patience = Time.RealTime + longest
  -- Not a routine of the panel: that would end where a film hides all of the interface, and the panel come back after it.
  leaving = KX.AppFacade.uiManager:StartRoutine(function()
    while isAwaited() and Time.RealTime < patience do coroutine.yield() end
    -- The first frames of a new scene take long, and would swallow the fading.
    for _ = 1, 3 do coroutine.yield() end
    local start = Time.UnscaledTime
    while group.Alpha > 0 do
      coroutine.yield()
      group.Alpha = math.max(0, 1 - (Time.UnscaledTime - start) / fading)
    end
    panels.close(view)
  end)
end

--- Covers the way to another scene, too, if that is asked for before the last one is uncovered.
local function cover()
  stay()
  group.Alpha = 1
  OnFrame:Remove(show)
  OnFrame:Add(show)
end

function loading.onCreate(panel)
  loading.isClosed = true
  view, group, bar = panel, panel:GetComponent(CanvasGroup), parts.get(panel, "ProgressBar", Slider)
  cover()
  scenes.leaving:Add(cover)
  scenes.ready:Add(uncover)
  scenes.failed:Add(uncover)
end

function loading.onDestroy()
  loading.isClosed = false
  stay()
  OnFrame:Remove(show)
  scenes.leaving:Remove(cover)
  scenes.ready:Remove(uncover)
  scenes.failed:Remove(uncover)
end

return loading
