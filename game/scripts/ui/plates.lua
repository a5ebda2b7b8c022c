-- The names of others, above their heads.

local parts = require "ui.parts"
local characters = require "game.characters"

local manager = KX.AppFacade.uiManager
local toInterface = KX.Utility.PUtil.WorldToUI

-- From the feet, and how far names can be read, in metres.
local aboveHead, sight = Vector3(0, 2, 0), 60

local plates = {}
local known = {}
local template

local function add(character)
  local plate = parts.copy(template)
  plate:Find("Text"):GetComponent(Label).Text = character.name
  plate.GameObject:SetActive(true)
  known[character.id] = plate
end

local function remove(id)
  if known[id] then GameObject.Destroy(known[id].GameObject) end
  known[id] = nil
end

local function update()
  local toScreen = manager.World2UI
  for id, plate in pairs(known) do
    local feet = characters.all[id].object.Transform.Position
    local point = toInterface(feet + aboveHead, toScreen)
    local isSeen = point.W > 0.3 and point.W < sight
    plate.LocalScale = isSeen and Vector3.One or Vector3.Zero
    if isSeen then plate.Position = Vector3(point.X / point.W, point.Y / point.W, 0) end
  end
end

function plates.start(view)
  template = parts.find(view, "Plates/Plate")
  template.GameObject:SetActive(false)
  for _, character in pairs(characters.all) do add(character) end
  characters.came:Add(add)
  characters.left:Add(remove)
  OnLateFrame:Add(update)
end

function plates.stop()
  OnLateFrame:Remove(update)
  characters.came:Remove(add)
  characters.left:Remove(remove)
  known = {}
end

return plates
