-- Shows somebody who is new the one button that counts now. The button, its key and Escape end it.

local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"

--- The ring goes so far around the button.
local margin = 6

local screen = {}
local view, filter
local lesson

--- Points at a part of the interface, such as "World/corner_panel/Buttons/Bag", with a text and the key that does the same.
function screen.point(path, text, key)
  lesson = { path = path, text = text, key = key }
  panels.open "guide_panel"
end

local function size(name, width, height, x)
  local box = parts.find(view, name)
  box.SizeDelta = Vector2(width, height)
  if x then box.AnchoredPosition = Vector2(x, 0) end
end

--- Lays veils on all four sides of the button, wherever that is.
local function frame(target)
  local all, hole = view.Transform.Rect, target:RectIn(view.Transform)
  -- Veils that end between two pixels would leave a bright line.
  local scale = filter.uiRootCanvas.ScaleFactor
  local function snap(length) return math.floor(length * scale + 0.5) / scale end
  local left, bottom = snap(hole.X - margin - all.X), snap(hole.Y - margin - all.Y)
  local width, height = snap(hole.Width + margin * 2), snap(hole.Height + margin * 2)
  size("Left", left, 0)
  size("Right", all.Width - left - width, 0)
  size("Above", width, all.Height - bottom - height, left)
  size("Below", width, bottom, left)
  local ring = parts.find(view, "Ring")
  ring.SizeDelta, ring.AnchoredPosition = Vector2(width, height), Vector2(left + (width - all.Width) / 2, bottom + (height - all.Height) / 2)

  -- The text stands towards the middle, as wide as it is.
  local notice = parts.find(view, "Notice")
  local aside = math.max(left + width / 2 - notice.Rect.Width / 2, 16)
  aside = math.min(aside, all.Width - notice.Rect.Width - 16)
  local up = bottom > all.Height / 2 and bottom - 36 or bottom + height + 36
  notice.AnchoredPosition = Vector2(aside + notice.Rect.Width / 2 - all.Width / 2, up - all.Height / 2)
end

local function update()
  local target = GameObject.Find("UICanvas").Transform:Find(lesson.path)
  if not target or not target.GameObject.ActiveInHierarchy then return panels.close(view) end
  frame(target)
  if panels.isOnTop(view) and lesson.key and keys.wasPressed(lesson.key) then
    panels.close(view)
    filter:TriggerBtnEvent(target.GameObject)
  end
end

function screen.onCreate(made)
  view, filter = made, parts.get(made, "Ring", KX.Utility.GuideEventFilter)
  parts.write(view, "Notice/Text", lesson.text)
  filter:SetGuideTarget(GameObject.Find("UICanvas").Transform:Find(lesson.path).GameObject)
  filter.actionClick = function() panels.close(view) end
  OnFrame:Add(update)
end

function screen.onEscape()
  panels.close(view)
  return true
end

function screen.onDestroy()
  OnFrame:Remove(update)
end

return screen
