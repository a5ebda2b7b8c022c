-- How things and skills look in cells, slots and beside them.

local parts = require "ui.parts"
local worth = require "cfg.worth"

local manager = KX.AppFacade.uiManager

local things = {}

--- Shows a thing and how many there are in a cell; nothing leaves it empty.
function things.show(cell, place)
  local icon, mark = cell:Find "Icon", cell:Find "Worth"
  icon.GameObject:SetActive(place ~= nil)
  mark.GameObject:SetActive(place ~= nil)
  cell:Find("Count"):GetComponent(Label).Text = place and place.count > 1 and tostring(place.count) or ""
  if not place then return end
  manager:LoadSprite(icon:GetComponent(Image), "icons", place.thing.picture or place.thing.name)
  mark:GetComponent(Box).Color = parts.color(worth[place.thing.worth])
end

--- Tells at the right of a panel what is chosen, or something else when that is nothing.
function things.describe(view, thing, otherwise)
  parts.show(view, "Panel/Chosen/Picture/Icon", thing ~= nil)
  parts.write(view, "Panel/Chosen/Name", thing and thing.title or "")
  parts.write(view, "Panel/Chosen/Text", thing and thing.sentence or otherwise)
  if not thing then return end
  manager:LoadSprite(parts.get(view, "Panel/Chosen/Picture/Icon", Image), "icons", thing.picture or thing.name)
  parts.get(view, "Panel/Chosen/Name", Label).Color = thing.worth and parts.color(worth[thing.worth]) or Color.White
end

return things
