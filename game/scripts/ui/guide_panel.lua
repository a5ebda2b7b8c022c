-- Shows somebody who is new the one button that counts now. The button, its key and Escape end it.

local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"
local surround = require "ui.surround"

--- The ring goes so far around the button.
local margin = 6

local screen = { onEscape = panels.onEscape }
local view, filter
local lesson

--- Points at a part of the interface, such as "World/corner_panel/Buttons/Bag", with a text and the key of cfg/keys.lua that does the same.
function screen.point(path, text, key, number)
  lesson = { path = path, text = keys.name(key, number) .. "   " .. text, key = key, number = number }
  panels.open "guide_panel"
end

--- Points no longer. True when it did.
function screen.stop()
  if not view or not panels.isOnTop(view) then return false end
  panels.close(view)
  return true
end

--- Frames the button, and puts the text beside it, towards the middle.
local function frame(target)
  local hole, all, notice = target:RectIn(view.Transform), view.Transform.Rect, parts.find(view, "Notice")
  local left, bottom, width, height = surround(view, Rect(hole.X - margin, hole.Y - margin, hole.Width + margin * 2, hole.Height + margin * 2))
  local half = notice.Rect.Width / 2
  local x = math.max(16 + half, math.min(left + width / 2, all.Width - 16 - half))
  local y = bottom > all.Height / 2 and bottom - 36 or bottom + height + 36
  notice.AnchoredPosition = Vector2(x - all.Width / 2, y - all.Height / 2)
end

local function update()
  local target = GameObject.Find("UICanvas").Transform:Find(lesson.path)
  if not target or not target.GameObject.ActiveInHierarchy then return panels.close(view) end
  frame(target)
  if panels.isOnTop(view) and keys.wasPressed(lesson.key, lesson.number) then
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

function screen.onDestroy()
  OnFrame:Remove(update)
end

return screen
