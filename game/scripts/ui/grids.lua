-- Scrollable grids with a selection, by pointer or arrow keys. The prefab is ui/parts/grid.

local keys = require "core.keys"
local parts = require "ui.parts"

local grids = {}

local Grid = {}
Grid.__index = Grid

--- Sets the number of the grid's entries and refreshes the visible ones.
function Grid:show(count)
  self.count = count
  self.list:SetMinMaxIndex(0, count)
  self.list:RefreshChildData()
end

--- Selects an entry, counted from 1, and scrolls it into view. A number beyond the ends selects the first or last entry.
function Grid:choose(entry)
  self.chosen = math.max(1, math.min(entry, self.count))
  local content, view = self.list.Transform, self.scroll.View.Rect.Height
  local below = -self.list:getRealShouldPos(self.chosen - 1).Y + self.list.cell_y / 2
  local place = content.AnchoredPosition
  if place.Y > below - self.list.cell_y or place.Y < below - view then
    self.scroll:StopMovement()
    content.AnchoredPosition = Vector2(place.X, place.Y < below - view and below - view or below - self.list.cell_y)
  end
  self.list:RefreshChildData()
  self.onChoose(self.chosen)
end

function Grid:readKeys()
  local next = self.chosen + (keys.step("Right", "Left") or 0) + self.list.ConstraintCount * (keys.step("Down", "Up") or 0)
  if next ~= self.chosen and next >= 1 and next <= self.count then self:choose(next) end
end

--- Sets up the grid at a path of a panel and returns it. "fill" is called with a cell and the number of its entry, "onChoose" with the
--- number of the selected one.
function grids.setUp(view, path, fill, onChoose)
  local grid = setmetatable({ scroll = parts.get(view, path, ScrollView), list = parts.get(view, path .. "/Content", KX.Utility.GridAndLoopDynamic), onChoose = onChoose, chosen = 1, count = 0 }, Grid)
  grid.list.onInitializeItem = function(cell, _, entry)
    local tab = cell:GetComponent(UITab)
    tab.isOn = entry + 1 == grid.chosen
    tab.actionClick = function() grid:choose(entry + 1) end
    fill(cell.Transform, entry + 1)
  end
  return grid
end

return grids
