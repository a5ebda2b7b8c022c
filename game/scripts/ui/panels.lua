-- Panels of the interface. A module may stand behind each, with the functions onCreate, onShow, onHide, onEscape and
-- onDestroy as far as it needs them. They get the panel's view.

local modules = {}

local panels = {}

--- Puts a module behind the panels that are made from a template of this name.
function panels.add(name, module)
  modules[name] = module
end

local function tell(view, moment, ...)
  local module = modules[view.Name]
  if module and module[moment] then return module[moment](view, ...) end
end

local function forward(moment)
  return function(view, ...) return tell(view, moment, ...) end
end

-- What the client calls.
panels.adapter = {
  onCreate = forward "onCreate",
  onShow = forward "onShow",
  onEscape = forward "onEscape",
}

function panels.adapter.onHide(view, destroy)
  tell(view, "onHide", destroy)
  view:Hide()
end

function panels.adapter.onDestroy(view, force)
  tell(view, "onDestroy", force)
  KX.AppFacade.uiManager:DestroyUIView(view)
end

return panels
