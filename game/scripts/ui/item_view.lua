-- Displays items and skills in cells, slots and descriptions.

local parts = require "ui.parts"
local rarity_colors = require "cfg.rarity_colors"

local manager = KX.AppFacade.uiManager

local item_view = {}

--- Shows the icon of an item or a skill in an image, or a question mark if there is no such icon yet.
function item_view.paint(image, thing)
  local name = thing.picture or thing.name
  manager:LoadSprite(image, "icons", alive(manager:GetSprite("icons", name)) and name or "unknown")
end

--- Shows the item and the count of an entry of bag.slots in a cell; nil empties the cell.
function item_view.show(cell, slot)
  local icon, mark = parts.find(cell, "Icon"), parts.find(cell, "Worth")
  icon.GameObject:SetActive(slot ~= nil)
  mark.GameObject:SetActive(slot ~= nil)
  parts.get(cell, "Count", Label).Text = slot and slot.count > 1 and tostring(slot.count) or ""
  if not slot then return end
  item_view.paint(icon:GetComponent(Image), slot.thing)
  mark:GetComponent(Box).Color = parts.color(rarity_colors[slot.thing.rarity])
end

--- Shows the name, icon and description of an item or a skill on the right of a panel; for nil, only the text "otherwise".
function item_view.describe(view, thing, otherwise)
  parts.show(view, "Panel/Chosen/Picture/Icon", thing ~= nil)
  parts.write(view, "Panel/Chosen/Name", thing and thing.title or "")
  parts.write(view, "Panel/Chosen/Text", thing and (thing.sentence or "") or otherwise)
  if not thing then return end
  item_view.paint(parts.get(view, "Panel/Chosen/Picture/Icon", Image), thing)
  parts.get(view, "Panel/Chosen/Name", Label).Color = thing.rarity and parts.color(rarity_colors[thing.rarity]) or Color.White
end

return item_view
