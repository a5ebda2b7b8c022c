-- Shows the name of a place when the hero enters it for the first time. After a while, its letters disappear one after the other.

local hud = require "ui.hud"
local parts = require "ui.parts"
local places = require "game.places"

-- Seconds after which the name of an entered place is hidden. Its animation has ended by then.
local animationSeconds = 5

local panel = { onEscape = hud.onEscape }
local view, over

local function show(name)
  -- Activating the text starts its animation clip.
  parts.show(view, "Name", false)
  parts.write(view, "Name", name)
  parts.show(view, "Name", true)
  over = Time.GameTime + animationSeconds
end

local function update()
  if places.discovered then
    show(places.discovered)
    places.discovered = nil
  elseif over and Time.GameTime > over then
    over = nil
    parts.show(view, "Name", false)
  end
end

function panel.onCreate(made)
  view, over = made, nil
  hud.headlines.place = parts.find(view, "Name")
  OnFrame:Add(update)
end

function panel.onDestroy()
  OnFrame:Remove(update)
end

return panel
