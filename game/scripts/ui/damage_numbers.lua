-- Damage and healing numbers above entities. Those of quick hits on one entity are stacked. Their movement and duration are in
-- ui/number.anim, their font sizes and colours in the engine's Theme.

local fight = require "game.fight"
local parts = require "ui.parts"

-- The minimum damage to a creature that is shown as critical.
local criticalAmount = 36

local damage_numbers = {}
local template

-- The visible damage numbers and their end times, both with indices from "first" to "last"; and the pool of unused numbers.
local shown, ends, first, last, spare = {}, {}, 1, 0, {}

local function choose(body, amount)
  if amount < 0 then return "Healing" end
  if not body.kind then return "Wound" end
  return amount >= criticalAmount and "GreatBlow" or "Blow"
end

local function putAway(part)
  part:GetComponent(KX.Manager.DamageNumberItem):ClearItem()
  part.GameObject:SetActive(false)
  spare[#spare + 1] = part
end

local function add(body, amount)
  if amount == 0 then return end
  local part = table.remove(spare) or parts.copy(template)
  part.GameObject:SetActive(true)
  parts.get(part, "Move/Text", TextSkin).Role = TextRole[choose(body, amount)]
  local x, y, z = body.entity:GetClientPosXYZ()
  local seconds = part:GetComponent(KX.Manager.DamageNumberItem):Play {
    posX = x, posY = y + body.entity:GetHitHeight(true) + 0.3, posZ = z,
    prefix = amount < 0 and "+" or "", damageStr = tostring(math.abs(amount)),
    collision = true, sourceId = 0, targetId = body.id,
  }
  -- The entity is behind the camera.
  if seconds == 0 then return putAway(part) end
  last = last + 1
  shown[last], ends[last] = part, Time.GameTime + seconds
end

local function update()
  -- In order, since all numbers are shown for the same time.
  while first <= last and Time.GameTime >= ends[first] do
    putAway(shown[first])
    shown[first], ends[first], first = nil, nil, first + 1
  end
end

function damage_numbers.start(view)
  template = parts.find(view, "Numbers/Number")
  fight.damaged:Add(add)
  OnFrame:Add(update)
end

function damage_numbers.stop()
  OnFrame:Remove(update)
  fight.damaged:Remove(add)
  shown, ends, first, last, spare = {}, {}, 1, 0, {}
end

return damage_numbers
