-- Notifications at the top of the screen, and the interaction prompt below them.

local hud = require "ui.hud"
local keys = require "core.keys"
local interactions = require "game.interactions"
local parts = require "ui.parts"

local notice = { onEscape = hud.onEscape }
local view
local offered

local function show(text)
  parts.showNotice(view, text)
end

local function updatePrompt()
  if interactions.text == offered then return end
  offered = interactions.text
  parts.show(view, "Offer", offered ~= nil)
  if not offered then return end
  -- Clicks pass through a prompt that only informs.
  parts.get(view, "Offer", Box).RaycastTarget = interactions.isPossible
  local hasKey = interactions.isPossible and not EventSystem.Current.IsByTouch
  parts.write(view, "Offer/Text", hasKey and keys.name "hand" .. "   " .. offered or offered)
end

--- Causes the interaction prompt to be rewritten in the next frame: it shows no key during touch input.
local function onTouch()
  offered = false
end

local function update()
  if hud.notificationEnds and Time.RealTime > hud.notificationEnds then hud.notify(nil) end
  updatePrompt()
end

function notice.onCreate(panel)
  view, offered = panel, nil
  hud.headlines.notice = parts.find(view, "Notice")
  show(hud.notification)
  parts.onClick(view, "Offer", interactions.perform)
  hud.notified:Add(show)
  hud.inputChanged:Add(onTouch)
  OnFrame:Add(update)
end

function notice.onDestroy()
  hud.notified:Remove(show)
  hud.inputChanged:Remove(onTouch)
  OnFrame:Remove(update)
end

return notice
