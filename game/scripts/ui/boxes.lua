-- Questions and news over everything else.

local manager = KX.AppFacade.uiManager

local boxes = {
  --- A question waits for its answer.
  isOpen = false,
}

local function closing(action)
  return function(box)
    boxes.isOpen = false
    manager:CloseUIPanel(box, false)
    if action then action() end
  end
end

--- Asks between two ways. Escape is the first one.
function boxes.ask(title, text, first, onFirst, second, onSecond)
  boxes.isOpen = true
  manager:ShowMessageBox(title, text, first, closing(onFirst), second, closing(onSecond), closing(onFirst))
end

return boxes
