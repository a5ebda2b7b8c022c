-- What lies over the world while one plays: several small panels, so that a cutscene or the mirror can keep some without the others.

local panels = require "ui.panels"

-- From below.
local all = { "hud_panel", "hero_panel", "target_panel", "chat_panel", "skills_panel", "corner_panel", "notice_panel", "place_panel" }

local hud = {
  --- Whether something else has the whole picture.
  isAway = false,
  --- What the player is told, nothing when it is over, and when that is. Changes with every "said".
  news = nil,
  ends = nil,
  said = Event(),

  --- Fingers have come to the screen, or left it to the mouse; with whether it is theirs.
  touched = Event(),

  --- What panels write across the middle of the screen, each under its name. What is said above heads stays below it.
  headlines = {},
}

function hud.open()
  if hud.isAway then return end
  for _, name in ipairs(all) do panels.openFixed(name, "World") end
end

--- Takes it all away for a while, whatever happens meanwhile.
function hud.leave()
  hud.isAway = true
  for _, name in ipairs(all) do panels.face:close(name) end
end

function hud.comeBack()
  hud.isAway = false
  hud.open()
end

--- Tells the player something, for so many seconds or until the next news; nil takes it away.
function hud.say(text, seconds)
  hud.news, hud.ends = text, seconds and Time.RealTime + seconds
  hud.said:Run(text)
end

--- Escape comes to the last fixed panel first. All of these do the same with it.
function hud.onEscape()
  if not panels.escape() then panels.open "menu_panel" end
  return true
end

return hud
