-- The heads-up display (HUD), which consists of several panels.

local panels = require "ui.panels"

-- The panels of the HUD, from back to front.
local all = { "hud_panel", "hero_panel", "target_panel", "chat_panel", "skills_panel", "corner_panel", "notice_panel", "place_panel" }

local hud = {
  --- Whether the HUD is hidden, for a cutscene for example.
  isHidden = false,
  --- The text of the current notification, or nil.
  notification = nil,

  --- When the notification ends; nil if it stays until the next one.
  notificationEnds = nil,

  --- Raised when the notification changes; with its text, or nil.
  notified = Event(),

  --- Raised when the player changes between touch input and mouse or keyboard, or switches the keyboard layout; with whether it is touch input.
  inputChanged = Event(),

  --- The elements that show text at the top of the screen, by a name for each. Speech bubbles stay below them.
  headlines = {},
}

-- The minimum width of the interface at which the virtual stick fits beside the quick slots, in its pixels.
local minWidthBeside = 980

-- The duration of a notification that has been set while the HUD was hidden; nil for none.
local unseenSeconds

function hud.open()
  if hud.isHidden then return end
  for _, name in ipairs(all) do panels.openFixed(name, "World") end
end

--- Hides the HUD until hud.show is called, even if hud.open is called meanwhile.
function hud.hide()
  hud.isHidden = true
  for _, name in ipairs(all) do panels.closeFixed(name) end
end

function hud.show()
  hud.isHidden = false
  if unseenSeconds then hud.notificationEnds, unseenSeconds = Time.RealTime + unseenSeconds, nil end
  hud.open()
end

--- Returns how far the virtual stick, and what is above it, is moved up so that it isn't behind the quick slots, in pixels of the interface.
--- @param view a panel that covers the screen
function hud.liftAboveSlots(view)
  return view.Transform.Rect.Width < minWidthBeside and 72 or 0
end

--- Shows a notification for some seconds; without "seconds", until the next one. A nil text hides it. While the HUD is hidden, the seconds
--- don't count.
function hud.notify(text, seconds)
  unseenSeconds = hud.isHidden and seconds or nil
  hud.notification, hud.notificationEnds = text, seconds and Time.RealTime + seconds
  hud.notified:Run(text)
end

--- Handles Escape for all panels of the HUD: passes it to the panel on top, or opens the game menu if there is none.
function hud.onEscape()
  if not panels.escape() then panels.open "menu_panel" end
  return true
end

return hud
