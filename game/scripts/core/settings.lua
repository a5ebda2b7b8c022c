-- The player's settings. The client reads the fields at the top; the others are stored and applied here.

local prefs = KX.Utility.PrefsUtil

local settings = {
  cameraAutoRotate = true,
  playerMoveByClick = true,
  showCollider = false,
}

--- The stored settings: preference key, type and default of each, and an optional function that applies a value at once.
local chosen = {
  -- The render quality: 2 is the highest level, 5 the lowest.
  quality = {
    key = "performanceLevel", kind = "Int", default = KX.Manager.RenderQuality.GlobalQualityLevel,
    use = function(level) KX.Manager.RenderQuality.GlobalQualityLevel = level end,
  },
  volume = { key = "VELMORA_VOLUME", kind = "Float", default = 0.8, use = function(volume) Sounds.GetBus("bus:/").Volume = volume end },
  frameRate = {
    key = "PROFILER_OVERLAY_STATE", kind = "Bool", default = false,
    use = function(isShown) KX.AppFacade.uiManager:SetProfilerOverlay(isShown) end,
  },
  skills = { key = "VELMORA_SKILLS", kind = "String", default = "mill_wheel moths live_wire thrown_lantern shared_light heron" },
  thing1 = { key = "VELMORA_THING_1", kind = "String", default = "honey_bread" },
  thing2 = { key = "VELMORA_THING_2", kind = "String", default = "dew" },
  learned = { key = "VELMORA_LEARNED", kind = "String", default = "" },
  fullScreen = { key = "VELMORA_FULL_SCREEN", kind = "Bool", default = false, use = function(isFull) Screen.IsFullScreen = isFull end },
}

--- Returns the description of a stored setting. An unknown name is an error of the function that called this module.
local function find(name)
  return chosen[name] or error("there is no setting " .. tostring(name) .. " in core/settings.lua", 3)
end

function settings.get(name)
  local setting = find(name)
  return prefs["Get" .. setting.kind](setting.key, setting.default)
end

function settings.set(name, value)
  local setting = find(name)
  prefs["Set" .. setting.kind](setting.key, value)
  if setting.use then setting.use(value) end
end

--- Applies the stored settings.
function settings.restore()
  for name, setting in pairs(chosen) do
    if setting.use then setting.use(settings.get(name)) end
  end
end

return settings
