-- Darkens the screen around a rectangle and frames it. The prefab is ui/parts/surround.

local parts = require "ui.parts"

local function place(view, name, width, height, x)
  local box = parts.find(view, name)
  box.SizeDelta = Vector2(width, height)
  if x then box.AnchoredPosition = Vector2(x, 0) end
end

--- Leaves a rectangle in the panel's local space clear. Returns its left and lower edge, width and height after rounding to whole pixels,
--- relative to the lower left corner of the screen.
return function(view, hole)
  local all = view.Transform.Rect
  -- Screen pixels per pixel of the interface. Edges are rounded to whole screen pixels, or they would leave a bright line.
  local scale = KX.AppFacade.uiManager.uiRootCanvas.ScaleFactor
  local function snap(length) return math.floor(length * scale + 0.5) / scale end
  local left, bottom, width, height = snap(hole.X - all.X), snap(hole.Y - all.Y), snap(hole.Width), snap(hole.Height)
  place(view, "Left", left, 0)
  place(view, "Right", all.Width - left - width, 0)
  place(view, "Above", width, all.Height - bottom - height, left)
  place(view, "Below", width, bottom, left)
  local ring = parts.find(view, "Ring")
  ring.SizeDelta, ring.AnchoredPosition = Vector2(width, height), Vector2(left + (width - all.Width) / 2, bottom + (height - all.Height) / 2)
  return left, bottom, width, height
end
