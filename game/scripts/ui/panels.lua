-- Panels of the interface. Behind each stands the module of its name in this folder, with the functions onCreate, onShow, onHide,
-- onEscape and onDestroy as far as it needs them. They get the panel's view.

local boxes = require "ui.boxes"

local manager = KX.AppFacade.uiManager

-- What becomes of the panel on top when another one is opened.
local leave, hide, fixed = 1, 3, 4
local atOnce, soon = 1, 2

local panels = {}

--- Opens a panel over those that are open.
function panels.open(name)
  manager:OpenUIPanel(name, leave, atOnce, "Common")
end

--- Opens a panel a few frames later, when it has been loaded beside the game.
function panels.openSoon(name)
  manager:OpenUIPanel(name, leave, soon, "Common")
end

--- Opens a panel in place of the one on top, which comes back when it closes.
function panels.openInstead(name)
  manager:OpenUIPanel(name, hide, atOnce, "Common")
end

--- Opens a panel that stays, whatever is opened and closed over it.
function panels.openFixed(name, layer)
  manager:OpenUIPanel(name, fixed, atOnce, layer)
end

function panels.close(view)
  if view and alive(view) then manager:CloseUIPanel(view, false) end
end

--- Closes all but what tells of the loading.
function panels.closeAll()
  manager:CloseAllUIPanel()
  boxes.isOpen = false
end

local function tell(view, moment, ...)
  local module = require("ui." .. view.Name)
  if module[moment] then return module[moment](view, ...) end
end

local function forward(moment)
  return function(view, ...) return tell(view, moment, ...) end
end

--- Whether a panel or a question lies over the game, those left out that stay.
function panels.isAnyOpen()
  return manager:GetNormalListLast() ~= nil or boxes.isOpen
end

--- Hands Escape on to the panel on top. False when there is none.
function panels.escape()
  local top = manager:GetNormalListLast()
  if top then tell(top, "onEscape") end
  return top ~= nil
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
  manager:DestroyUIView(view)
end

return panels
