-- The names of others, above their heads.

local parts = require "ui.parts"
local characters = require "game.characters"

local manager = KX.AppFacade.uiManager
local toInterface = KX.Utility.PUtil.WorldToUI

-- From the ground to above the head, and how far names can be read, in metres.
local height, sight = 2.1, 60

local plates = {}
local known = {}
local template

local function add(character)
  local plate = manager:InsObj(template)
  plate.Transform:SetParent(template.Transform.Parent, false)
  plate.Transform:Find("Text"):GetComponent(Label).Text = character.name
  known[character.id] = plate
end

local function remove(id)
  if known[id] then GameObject.Destroy(known[id]) end
  known[id] = nil
end

local function update()
  for id, plate in pairs(known) do
    local place = characters.placeOf(id)
    local point = toInterface(Vector3(place.x, place.y + height, place.z), manager.World2UI)
    local isSeen = point.w > 0.3 and point.w < sight
    plate.Transform.LocalScale = isSeen and Vector3(1, 1, 1) or Vector3(0, 0, 0)
    if isSeen then plate.Transform.Position = Vector3(point.x / point.w, point.y / point.w, 0) end
  end
end

function plates.start(view)
  template = parts.find(view, "Plates/Plate").GameObject
  template:SetActive(false)
  for _, character in pairs(characters.all) do add(character) end
  characters.came:on(add)
  characters.left:on(remove)
  OnLateFrame:Add(update)
end

function plates.stop()
  OnLateFrame:Remove(update)
  characters.came:off(add)
  characters.left:off(remove)
  known = {}
end

return plates
