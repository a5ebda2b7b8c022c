-- The settings panel. Changes are applied and stored at once.

local parts = require "ui.parts"
local panels = require "ui.panels"
local settings = require "core.settings"
local adaptive_quality = require "core.adaptive_quality"

local screen = { onEscape = panels.onEscape }

local function onSwitch(view, path, name)
  local switch = parts.get(view, path, Toggle)
  switch.IsOn = settings.get(name)
  switch.ValueChanged = function(isOn) settings.set(name, isOn) end
end

function screen.onCreate(view)
  local quality = parts.get(view, "Panel/Picture/Value", Dropdown)
  quality.Value = 5 - KX.Manager.RenderQuality.GlobalQualityLevel
  quality.actionClick = function(level)
    adaptive_quality.stop()
    settings.set("quality", 5 - level)
  end

  local volume = parts.get(view, "Panel/Sound/Value", Slider)
  volume.Value = settings.get "volume"
  volume.ValueChanged = function(value) settings.set("volume", value) end

  onSwitch(view, "Panel/FullScreen/Value", "fullScreen")
  onSwitch(view, "Panel/FrameRate/Value", "frameRate")
  parts.onClick(view, "Panel/Done", function() panels.close(view) end)
  EventSystem.Current:Select(quality.GameObject)
end

return screen
