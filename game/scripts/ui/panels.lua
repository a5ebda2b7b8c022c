-- Panels of the interface. Behind each stands the module of its name in this folder, with the functions onCreate, onShow, onHide,
-- onEscape and onDestroy as far as it needs them. They get the panel's view.

local boxes = require "ui.boxes"
local parts = require "ui.parts"

local manager = KX.AppFacade.uiManager

-- What becomes of the panel on top when another one is opened.
local leave, hide, fixed = 1, 3, 4
local atOnce, soon = 1, 2

local panels = {}

--- Opens a panel over those that are open.
function panels.open(name)
  ThemeSounds.Play(SoundRole.Open)
  manager:OpenUIPanel(name, leave, atOnce, "Common")
end

--- Opens a panel a few frames later, when it has been loaded beside the game.
function panels.openSoon(name)
  manager:OpenUIPanel(name, leave, soon, "Common")
end

--- Opens a panel in place of the one on top, which comes back when it closes.
function panels.openInstead(name)
  ThemeSounds.Play(SoundRole.Open)
  manager:OpenUIPanel(name, hide, atOnce, "Common")
end

--- Opens a panel that stays, whatever is opened and closed over it.
function panels.openFixed(name, layer)
  manager:OpenUIPanel(name, fixed, atOnce, layer)
end

function panels.close(view)
  if view and alive(view) then manager:CloseUIPanel(view, false) end
end

--- What most panels do with Escape: they close.
function panels.onEscape(view)
  panels.close(view)
  return true
end

--- Closes all but what tells of the loading.
function panels.closeAll()
  manager:CloseAllUIPanel()
end

local function tell(view, moment, ...)
  local module = require("ui." .. view.Name)
  if module[moment] then return module[moment](view, ...) end
end

--- Whether a panel or a question lies over the game, those left out that stay.
function panels.isAnyOpen()
  return manager:GetNormalListLast() ~= nil or boxes.isAnyOpen()
end

--- Whether no other panel lies over one.
function panels.isOnTop(view)
  return manager:GetNormalListLast() == view
end

--- Opens a panel by its key, if nothing is open, or closes it again.
function panels.toggle(name)
  local top = manager:GetNormalListLast()
  if not top then panels.open(name)
  elseif top.Name == name then panels.escape()
  end
end

--- Hands Escape on to the panel on top. False when there is none.
function panels.escape()
  local top = manager:GetNormalListLast()
  if top then
    ThemeSounds.Play(SoundRole.Back)
    tell(top, "onEscape")
  end
  return top ~= nil
end

-- By what names the client knows panels: see cfg/ui_const.lua.
panels.face = {}

function panels.face:open(name, way)
  manager:OpenUIPanel(name, way, atOnce, way == fixed and "World" or "Common")
end

function panels.face:close(name)
  local layer = name and manager:GetParentPrefab "World"
  local found = layer and layer:Find(name)
  if found then panels.close(found:GetComponent(KX.Core.LuaUIView)) end
end

-- What the client calls.
panels.adapter = {}

--- A screen that does not work says so, or nobody would know why its buttons are dead.
function panels.adapter.onCreate(view)
  if view.Transform:Find "Beside" then parts.onClick(view, "Beside", panels.escape) end
  local isDone, problem = pcall(tell, view, "onCreate")
  if isDone then return end
  boxes.ask("Something is missing", "A part of the game's scripts is damaged.", "Quit", KX.Utility.PUtil.QuitGame, "Repair", function()
    KX.AppFacade.gameManager:FixClient(true)
  end)
  error(problem, 0)
end

--- One that was hidden, and is opened anew, is seen again.
function panels.adapter.onShow(view)
  view.Transform.LocalScale = Vector3.One
  tell(view, "onShow")
end

function panels.adapter.onEscape(view)
  return tell(view, "onEscape")
end

-- What the panel itself does comes first, so that it also goes when its module fails. It is there to the end of the frame.

function panels.adapter.onHide(view, destroy)
  view:Hide()
  tell(view, "onHide", destroy)
end

function panels.adapter.onDestroy(view, force)
  manager:DestroyUIView(view)
  tell(view, "onDestroy", force)
end

return panels
