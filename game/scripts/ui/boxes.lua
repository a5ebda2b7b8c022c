-- Questions and news over everything else.

local manager = KX.AppFacade.uiManager

local boxes = {}

local function closing(action)
  return function(box)
    manager:CloseUIPanel(box, false)
    if action then action() end
  end
end

--- Asks between two ways. Escape is the first one.
function boxes.ask(title, text, first, onFirst, second, onSecond)
  manager:ShowMessageBox(title, text, first, closing(onFirst), second, closing(onSecond), closing(onFirst))
end

--- Whether a question waits for its answer.
function boxes.isAnyOpen()
  return KX.Manager.MessageBox.IsAnyOpen
end

return boxes
