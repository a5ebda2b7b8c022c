-- Covers the screen between two scenes, and looks like the launcher, so that the start is one picture.

local fade = require "ui.fade"
local panels = require "ui.panels"
local scenes = require "scene.scenes"

local loading = {}
local view

local function uncover()
  local covering = view
  fade.out(covering, 0.5, function() panels.close(covering) end)
end

function loading.onCreate(panel)
  view = panel
  scenes.ready:on(uncover)
  scenes.failed:on(uncover)
end

function loading.onDestroy()
  scenes.ready:off(uncover)
  scenes.failed:off(uncover)
end

return loading
