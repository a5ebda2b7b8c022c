-- Message boxes above all panels.

local manager = KX.AppFacade.uiManager

local boxes = {}

local function closing(action)
  return function(box)
    manager:CloseUIPanel(box, false)
    if action then action() end
  end
end

--- Shows a message box with two buttons, each with its text and an optional action. Escape chooses the first one.
function boxes.ask(title, text, first, onFirst, second, onSecond)
  manager:ShowMessageBox(title, text, first, closing(onFirst), second, closing(onSecond), closing(onFirst))
end

--- Whether a message box is open, or was closed in this frame.
function boxes.isAnyOpen()
  return KX.Manager.MessageBox.IsAnyOpen
end

return boxes
