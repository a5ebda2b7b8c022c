-- Shows a hint of the tutorial: a highlight around a button with a text beside it. The game goes on meanwhile.

local hero = require "game.hero"
local hud = require "ui.hud"
local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"

--- The distance between a button and the highlight that a tutorial hint shows around it, in pixels of the interface.
local margin = 6

--- Seconds for which a tutorial hint is shown.
local hintSeconds = 15

local screen = { onEscape = hud.onEscape }
local view
local hint, ends

--- Shows a hint at an element of the interface, such as "World/corner_panel/Buttons/Bag".
--- @param key the element's action in cfg/key_bindings.lua, whose key also closes the hint
--- @param number the index of the key, if the action has several
--- @param isOver returns whether the hint no longer applies; nil if it always does. Only called while there is a hero.
function screen.point(path, text, key, number, isOver)
  hint = { path = path, text = text, key = key, number = number, isOver = isOver }
  panels.openFixed("guide_panel", "World")
end

--- Whether a tutorial hint is shown.
function screen.isOn()
  return view ~= nil
end

local function find()
  return KX.AppFacade.uiManager.uiRootCanvas.Transform:Find(hint.path)
end

--- Shows the text of the tutorial hint, with the key unless during touch input.
local function write(isByTouch)
  parts.write(view, "Notice/Text", isByTouch and hint.text or keys.name(hint.key, hint.number) .. "   " .. hint.text)
end

--- Moves the highlight of a tutorial hint around its target, and the text above or below it, towards the centre of the screen.
local function frame(target)
  local hole, all, ring, notice = target:RectIn(view.Transform), view.Transform.Rect, parts.find(view, "Ring"), parts.find(view, "Notice")
  local x, y = hole.X + hole.Width / 2, hole.Y + hole.Height / 2
  ring.SizeDelta, ring.AnchoredPosition = Vector2(hole.Width + margin * 2, hole.Height + margin * 2), Vector2(x, y)
  local most = all.Width / 2 - notice.Rect.Width / 2 - 16
  local beside = hole.Height / 2 + margin + 36
  notice.AnchoredPosition = Vector2(math.max(-most, math.min(most, x)), y > 0 and y - beside or y + beside)
  -- In narrow windows, a notification reaches below the buttons in the corner.
  local news = hud.headlines.notice
  if not alive(news) or not news.GameObject.ActiveInHierarchy then return end
  local own, other = notice:RectIn(view.Transform), news:RectIn(view.Transform)
  if own:Overlaps(other) then notice.AnchoredPosition = Vector2(notice.AnchoredPosition.X, other.Y - 8 - own.Height / 2) end
end

local function update()
  local target = find()
  if not target or not target.GameObject.ActiveInHierarchy or Time.RealTime > ends or keys.wasPressed(hint.key, hint.number)
    or hint.isOver and hero.body and hint.isOver() then return panels.close(view) end
  frame(target)
end

function screen.onCreate(made)
  view, ends = made, Time.RealTime + hintSeconds
  write(EventSystem.Current.IsByTouch)
  hud.inputChanged:Add(write)
  local filter = parts.get(view, "Ring", KX.Utility.GuideEventFilter)
  filter:SetGuideTarget(find().GameObject)
  filter.actionClick = function() panels.close(view) end
  OnFrame:Add(update)
end

function screen.onDestroy()
  view = nil
  hud.inputChanged:Remove(write)
  OnFrame:Remove(update)
end

return screen
