-- The name of each new place. It stands in the evening light for a while, and burns away.

local hud = require "ui.hud"
local parts = require "ui.parts"
local places = require "game.places"

-- How long all of it takes, in seconds.
local length = 5

local panel = { onEscape = hud.onEscape }
local view, over

local function show(name)
  -- Its clip begins with it.
  parts.show(view, "Name", false)
  parts.write(view, "Name", name)
  parts.show(view, "Name", true)
  over = Time.GameTime + length
end

local function update()
  if places.new then
    show(places.new)
    places.new = nil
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
