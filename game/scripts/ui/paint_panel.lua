-- A drawing panel with a brush and colours, for the sign by the first lantern.

local boxes = require "ui.boxes"
local panels = require "ui.panels"
local parts = require "ui.parts"
local sign = require "game.sign"

--- The colours to paint with.
local colors = { "#B8452E", "#E08A2E", "#F2C14E", "#5C8A4A", "#3F7C8C", "#3A4F8A", "#7A4A8C", "#C76B8A", "#6B4A35", "#2A2426" }

local screen = {}

--- Whether the drawing has unsaved changes.
local isUnfinished

local function ink(color)
  local r, g, b = color:match "^#(%x%x)(%x%x)(%x%x)$"
  return Color32(tonumber(r, 16), tonumber(g, 16), tonumber(b, 16), 255)
end

function screen.onCreate(view)
  local board = parts.get(view, "Panel/Board", KX.Utility.PaintBoard)
  local first = parts.find(view, "Panel/Colors/Color")
  for i, color in ipairs(colors) do
    local dab = i == 1 and first or parts.copy(first)
    parts.get(dab, "Dab", Box).Color = parts.color(color)
    local tab = dab:GetComponent(UITab)
    tab.actionChange = function(isOn)
      if isOn then board.paintColor = ink(color) end
    end
    tab.isOn = i == 1
  end

  local size = parts.get(view, "Panel/Chosen/Size", Slider)
  size.Value = 0.3
  size.ValueChanged = function(value) board.brushSize = math.floor(2 + value * 22) end
  isUnfinished = false
  board.actionRelease = function() isUnfinished = true end
  parts.onClick(view, "Panel/Chosen/Clear", function()
    board:ClearBoard()
    isUnfinished = false
  end)
  parts.onClick(view, "Panel/Chosen/Done", function()
    local problem = board:GetPaintPicToPNG()
    if problem then return boxes.ask("Your picture could not be kept", problem, "Go on painting", nil, "Leave", function() panels.close(view) end) end
    sign.show()
    panels.close(view)
  end)
end

--- Asks before a drawing with unsaved changes is discarded. A click beside the paper closes the panel, too, and easily happens by accident.
function screen.onEscape(view)
  if not isUnfinished then return panels.onEscape(view) end
  boxes.ask("Your picture does not hang yet", "If you leave now, it is lost.", "Go on painting", nil, "Leave", function() panels.close(view) end)
  return true
end

return screen
