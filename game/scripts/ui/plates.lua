-- The names of others above their heads, with the health of whoever has lost some.

local parts = require "ui.parts"
local actor = require "game.actor"
local fight = require "game.fight"

local manager = KX.AppFacade.uiManager
local toInterface = KX.Utility.PUtil.WorldToUI

-- Above a head, and how far the names of people and creatures can be read, in metres.
local aboveHead, sight, sightOfCreatures = Vector3(0, 0.35, 0), 60, 22

local plates = {}
local known = {}
local template

local function showHealth(body)
  local plate = known[body]
  if not plate then return end
  local bar = plate:Find "Health"
  bar.GameObject:SetActive(body.health < body.mostHealth)
  bar:GetComponent(Slider).Value = body.health / body.mostHealth
end

local function add(body)
  if not body.name then return end
  local plate = parts.copy(template)
  plate:Find("Text"):GetComponent(Label).Text = body.name
  plate.GameObject:SetActive(true)
  known[body] = plate
  if body.health then showHealth(body) end
end

local function remove(body)
  if known[body] then GameObject.Destroy(known[body].GameObject) end
  known[body] = nil
end

local function update()
  local toScreen = manager.World2UI
  for body, plate in pairs(known) do
    local point = toInterface(body.entity.headNode.Position + aboveHead, toScreen)
    local isSeen = point.W > 0.3 and point.W < (body.kind and sightOfCreatures or sight)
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
  fight.hurt:Add(showHealth)
  OnLateFrame:Add(update)
end

function plates.stop()
  OnLateFrame:Remove(update)
  actor.came:Remove(add)
  actor.left:Remove(remove)
  fight.hurt:Remove(showHealth)
  known = {}
end

return plates
