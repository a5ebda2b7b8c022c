-- The names of others, above their heads.

local parts = require "ui.parts"
local actor = require "game.actor"

local manager = KX.AppFacade.uiManager
local toInterface = KX.Utility.PUtil.WorldToUI

-- Above a head, and how far names can be read, in metres.
local aboveHead, sight = Vector3(0, 0.35, 0), 60

local plates = {}
local known = {}
local template

local function add(body)
  if not body.name then return end
  local plate = parts.copy(template)
  plate:Find("Text"):GetComponent(Label).Text = body.name
  plate.GameObject:SetActive(true)
  known[body] = plate
end

local function remove(body)
  if known[body] then GameObject.Destroy(known[body].GameObject) end
  known[body] = nil
end

local function update()
  local toScreen = manager.World2UI
  for body, plate in pairs(known) do
    local point = toInterface(body.entity.headNode.Position + aboveHead, toScreen)
    local isSeen = point.W > 0.3 and point.W < sight
    plate.LocalScale = isSeen and Vector3.One or Vector3.Zero
    if isSeen then plate.Position = Vector3(point.X / point.W, point.Y / point.W, 0) end
  end
end

function plates.start(view)
  template = parts.find(view, "Plates/Plate")
  template.GameObject:SetActive(false)
  for _, body in pairs(actor.all) do add(body) end
  actor.came:Add(add)
  actor.left:Add(remove)
  OnLateFrame:Add(update)
end

function plates.stop()
  OnLateFrame:Remove(update)
  actor.came:Remove(add)
  actor.left:Remove(remove)
  known = {}
end

return plates
