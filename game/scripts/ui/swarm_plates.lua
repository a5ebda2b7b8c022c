-- Plates above swarms, with their name and the fraction of living members.

local parts = require "ui.parts"
local swarm = require "game.swarm"

local manager = KX.AppFacade.uiManager

-- The height of a name plate above the centre of its swarm, in metres.
local plateHeight = 2.4

-- Seconds between two updates of the swarms' centres.
local interval = 0.25

-- How fast a name plate follows the centre of its swarm: the speed in m/s for each metre of distance.
local followRate = 4

local swarm_plates = {}

-- The name plates by the tables of their swarms: each has its game object, its anchor in the world, its bar for the living members, and the
-- position that the anchor moves to.
local plates = {}
local updatedAt = 0

local function add(flock)
  local object = manager:Instantiate("GUI/prefabs/swarm_plate.prefab", false, true)
  object.Transform:SetParent(manager.ui3DRoot.Transform, false)
  local anchor = GameObject("Swarm").Transform
  object:GetComponent(KX.Utility.CutsceneTopLogo):SetLuaProperty { trans = anchor, topLogoOffset = plateHeight }
  local plate = { object = object, anchor = anchor, bar = parts.get(object, "Left", KX.Utility.CSSpriteRenderFill) }
  local color = TextSkin.ColorOf(TextRole.Theirs)
  parts.get(object, "Name/Line", KX.Utility.CSLabel).color, plate.bar.spriteRender.Color = color, color
  parts.get(object, "Name", KX.Utility.CSMultiLabel).text = flock.kind.title
  plates[flock] = plate
  return plate
end

local function remove(flock)
  local plate = plates[flock]
  plates[flock] = nil
  if alive(plate.object) then manager:Destroy(plate.object) end
  if alive(plate.anchor) then GameObject.Destroy(plate.anchor.GameObject) end
end

local function updatePlates()
  local isThere = {}
  swarm.each(function(flock, left, middle)
    local plate = plates[flock] or add(flock)
    if not plate.goal then plate.anchor.Position = middle end
    plate.goal, isThere[flock] = middle, true
    plate.bar.fillAmount = left / flock.kind.count
  end)
  for flock in pairs(plates) do
    if not isThere[flock] then remove(flock) end
  end
end

local function update(seconds)
  if Time.RealTime > updatedAt + interval then
    updatedAt = Time.RealTime
    updatePlates()
  end
  for _, plate in pairs(plates) do
    plate.anchor.Position = Vector3.Lerp(plate.anchor.Position, plate.goal, math.min(1, followRate * seconds))
  end
end

function swarm_plates.start()
  OnFrame:Add(update)
end

function swarm_plates.stop()
  OnFrame:Remove(update)
  for flock in pairs(plates) do remove(flock) end
end

return swarm_plates
