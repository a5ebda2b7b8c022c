-- The inventory panel: the slots on the left, the selected item and its actions on the right.

local bag = require "game.bag"
local count_panel = require "ui.count_panel"
local grids = require "ui.grids"
local hud = require "ui.hud"
local keys = require "core.keys"
local combat_config = require "game.combat_config"
local panels = require "ui.panels"
local parts = require "ui.parts"
local item_view = require "ui.item_view"

local screen = { onEscape = panels.onEscape }
local view, grid

local function fill(cell, slot)
  item_view.show(cell, bag.slots[slot])
end

--- Returns the selected entry of bag.slots, or nil if that slot is empty.
local function chosen()
  return bag.slots[grid.chosen]
end

local function purposeOf(thing)
  if not thing.healing then return "Yours to keep, or to lay down for a friend." end
  local buff = thing.buff and combat_config.buffs[thing.buff]
  if not buff then return ("Heals %d."):format(thing.healing) end
  return ("Heals %d, and %g more in %g s."):format(thing.healing, -buff.damage * buff.seconds, buff.seconds)
end

local function showChosen()
  local slot = chosen()
  local thing = slot and slot.thing
  item_view.describe(view, thing, "Your bag has room for what creatures leave, and for bread.")
  if thing then
    parts.write(view, "Panel/Chosen/Text", thing.sentence .. " " .. purposeOf(thing))
    parts.write(view, "Panel/Chosen/Use/Text", thing.use or "Eat")
  end
  for _, part in ipairs { "AtHand", "LayDown", "Use" } do parts.show(view, "Panel/Chosen/" .. part, thing ~= nil and (part == "LayDown" or thing.healing ~= nil)) end
  for i = 1, 2 do parts.get(view, "Panel/Chosen/AtHand/Slot" .. i, UITab).isOn = thing ~= nil and bag.quickItem(i) == thing end
end

local function refresh()
  grid:show(bag.size)
  showChosen()
end

local function setQuickItem(number)
  local slot = chosen()
  if slot and slot.thing.healing then bag.setQuickItem(number, slot.thing) end
end

local function use()
  local slot = chosen()
  if not slot or not slot.thing.healing then return end
  local isDone, why = bag.use(slot.thing)
  if not isDone then ThemeSounds.Play(SoundRole.Refused) end
  parts.showNotice(view, why)
end

local function layDown()
  local slot = chosen()
  if slot then count_panel.ask("Lay down " .. slot.thing.title, slot.count, function(count) bag.layDown(slot.thing, count) end) end
end

--- Labels the two quick slots for items with their keys, or by their positions during touch input.
local function showKeys(isByTouch)
  parts.write(view, "Panel/Chosen/AtHand/Caption", isByTouch and "At hand" or "At hand on")
  for i, position in ipairs { "Left", "Right" } do
    parts.write(view, "Panel/Chosen/AtHand/Slot" .. i .. "/Text", isByTouch and position or keys.name("things", i))
  end
end

local function readKeys()
  if not panels.isOnTop(view) then return end
  grid:readKeys()
  for i = 1, 2 do
    if keys.wasPressed("things", i) then setQuickItem(i) end
  end
  if keys.wasPressed "speak" then use() end
end

function screen.onCreate(made)
  view = made
  grid = grids.setUp(view, "Panel/Things", fill, showChosen)
  for i = 1, 2 do parts.onClick(view, "Panel/Chosen/AtHand/Slot" .. i, function() setQuickItem(i) end) end
  parts.onClick(view, "Panel/Chosen/LayDown", layDown)
  parts.onClick(view, "Panel/Chosen/Use", use)
  refresh()
  showKeys(EventSystem.Current.IsByTouch)
  hud.inputChanged:Add(showKeys)
  bag.changed:Add(refresh)
  OnFrame:Add(readKeys)
end

function screen.onDestroy()
  hud.inputChanged:Remove(showKeys)
  bag.changed:Remove(refresh)
  OnFrame:Remove(readKeys)
end

return screen
