-- Opens and closes panels. Each panel has a module of the same name in this folder, with optional functions onCreate, onShow, onHide,
-- onEscape and onDestroy. They receive the panel's view.

local boxes = require "ui.boxes"
local parts = require "ui.parts"

local manager = KX.AppFacade.uiManager

-- Modes of opening a panel. With "leave", the panel on top stays visible below the new one; with "hide", it is hidden until the new one
-- closes; with "fixed", the new one isn't part of the stack.
local leave, hide, fixed = 1, 3, 4
local atOnce, soon = 1, 2

local panels = {}

--- Opens a panel above the open ones, with a sound.
function panels.open(name)
  ThemeSounds.Play(SoundRole.Open)
  manager:OpenUIPanel(name, leave, atOnce, "Common")
end

--- Loads a panel asynchronously, and opens it some frames later above the open ones.
function panels.openSoon(name)
  manager:OpenUIPanel(name, leave, soon, "Common")
end

--- Opens a panel, and hides the previous one meanwhile.
function panels.openInstead(name)
  ThemeSounds.Play(SoundRole.Open)
  manager:OpenUIPanel(name, hide, atOnce, "Common")
end

--- Opens a fixed panel, which isn't part of the stack, in a layer of cfg/ui_const.lua.
function panels.openFixed(name, layer)
  manager:OpenUIPanel(name, fixed, atOnce, layer)
end

function panels.close(view)
  if view and alive(view) then manager:CloseUIPanel(view, false) end
end

--- Closes a panel. Modules whose panels close on Escape use this function as their onEscape.
function panels.onEscape(view)
  panels.close(view)
  return true
end

--- Closes all panels and message boxes except the loading screen.
function panels.closeAll()
  manager:CloseAllUIPanel()
end

local function callModule(view, event, ...)
  local module = require("ui." .. view.Name)
  if type(module) ~= "table" then error("ui/" .. view.Name .. ".lua returns no table of functions: its last line should be a return", 0) end
  if module[event] then return module[event](view, ...) end
end

--- Whether a panel or a message box is open, or a message box was closed in this frame. Fixed panels don't count.
function panels.isAnyOpen()
  return manager:GetNormalListLast() ~= nil or boxes.isAnyOpen()
end

--- Whether a panel is the topmost one.
function panels.isOnTop(view)
  return manager:GetNormalListLast() == view
end

--- Opens a panel if none is open, or sends Escape to it if it is on top. Does nothing while another one is on top.
function panels.toggle(name)
  local top = manager:GetNormalListLast()
  if not top then panels.open(name)
  elseif top.Name == name then panels.escape()
  end
end

--- Sends Escape to the panel on top, which usually closes. Returns false if there is none.
function panels.escape()
  local top = manager:GetNormalListLast()
  if top then
    ThemeSounds.Play(SoundRole.Back)
    callModule(top, "onEscape")
  end
  return top ~= nil
end

--- Closes a fixed panel of the layer "World" by its name, if it is open.
function panels.closeFixed(name)
  local layer = manager:GetParentPrefab "World"
  local found = layer and layer:Find(name)
  if found then panels.close(found:GetComponent(KX.Core.LuaUIView)) end
end

-- The lifecycle callbacks of panels, which the client calls.
panels.adapter = {}

--- Runs onCreate of a new panel's module. If that fails, offers to repair the game, since the panel's buttons may do nothing.
function panels.adapter.onCreate(view)
  if view.Transform:Find "Beside" then parts.onClick(view, "Beside", panels.escape) end
  local isDone, problem = pcall(callModule, view, "onCreate")
  if isDone then return end
  boxes.ask("Something is missing", "A part of the game is damaged: the script ui/" .. view.Name .. ".lua.", "Quit", KX.Utility.PUtil.QuitGame, "Repair", function()
    KX.AppFacade.gameManager:FixClient(true)
  end)
  error(problem, 0)
end

--- Makes a panel visible, and runs onShow of its module: after it was opened, and whenever it is shown again.
function panels.adapter.onShow(view)
  view.Transform.LocalScale = Vector3.One
  callModule(view, "onShow")
end

function panels.adapter.onEscape(view)
  return callModule(view, "onEscape")
end

-- The view itself is hidden or destroyed first, so that this also happens if the module fails. It remains valid until the end of the frame.

function panels.adapter.onHide(view, destroy)
  view:Hide()
  callModule(view, "onHide", destroy)
end

function panels.adapter.onDestroy(view, force)
  manager:DestroyUIView(view)
  callModule(view, "onDestroy", force)
end

return panels
