-- The inventory panel: the slots on the left, the selected item and its actions on the right.

local bag = require "game.bag"
local count_panel = require "ui.count_panel"
local grids = require "ui.grids"
local keys = require "core.keys"
local combat_config = require "game.combat_config"
local panels = require "ui.panels"
local parts = require "ui.parts"
local item_view = require "ui.item_view"

local screen = { onEscape = panels.onEscape }
local view, grid

local function fill(cell, place)
  item_view.show(cell, bag.places[place])
end

--- Returns the selected slot of bag.places, or nil if it is empty.
local function chosen()
  return bag.places[grid.chosen]
end

local function purposeOf(thing)
  if not thing.healing then return "Yours to keep, or to lay down for a friend." end
  local buff = thing.buff and combat_config.buffs[thing.buff]
  if not buff then return ("Heals %d."):format(thing.healing) end
  return ("Heals %d, and %g more in %g s."):format(thing.healing, -buff.damage * buff.seconds, buff.seconds)
end

local function showChosen()
  local place = chosen()
  local thing = place and place.thing
  item_view.describe(view, thing, "Your bag has room for what creatures leave, and for bread.")
  if thing then
    parts.write(view, "Panel/Chosen/Text", thing.sentence .. " " .. purposeOf(thing))
    parts.write(view, "Panel/Chosen/Use/Text", thing.use or "Eat")
  end
  for _, part in ipairs { "AtHand", "LayDown", "Use" } do parts.show(view, "Panel/Chosen/" .. part, thing ~= nil and (part == "LayDown" or thing.healing ~= nil)) end
  for i = 1, 2 do parts.get(view, "Panel/Chosen/AtHand/Slot" .. i, UITab).isOn = thing ~= nil and bag.atHand(i) == thing end
end

local function refresh()
  grid:show(bag.size)
  showChosen()
end

local function carry(slot)
  local place = chosen()
  if place and place.thing.healing then bag.carry(slot, place.thing) end
end

local function use()
  local place = chosen()
  if not place or not place.thing.healing then return end
  local isDone, why = bag.use(place.thing)
  if not isDone then ThemeSounds.Play(SoundRole.Refused) end
  parts.say(view, why)
end

local function layDown()
  local place = chosen()
  if place then count_panel.ask("Lay down " .. place.thing.title, place.count, function(count) bag.layDown(place.thing, count) end) end
end

local function readKeys()
  if not panels.isOnTop(view) then return end
  grid:readKeys()
  for i = 1, 2 do
    if keys.wasPressed("things", i) then carry(i) end
  end
  if keys.wasPressed "speak" then use() end
end

function screen.onCreate(made)
  view = made
  grid = grids.take(view, "Panel/Things", fill, showChosen)
  for i = 1, 2 do
    parts.write(view, "Panel/Chosen/AtHand/Slot" .. i .. "/Text", keys.name("things", i))
    parts.onClick(view, "Panel/Chosen/AtHand/Slot" .. i, function() carry(i) end)
  end
  parts.onClick(view, "Panel/Chosen/LayDown", layDown)
  parts.onClick(view, "Panel/Chosen/Use", use)
  refresh()
  bag.changed:Add(refresh)
  OnFrame:Add(readKeys)
end

function screen.onDestroy()
  bag.changed:Remove(refresh)
  OnFrame:Remove(readKeys)
end

return screen
