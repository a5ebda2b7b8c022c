-- The numbers that rise from those who are struck or healed. Those of one who is struck quickly climb over each other.

local fight = require "game.fight"
local parts = require "ui.parts"

-- From so much on, a blow is a great one.
local great = 36

local numbers = {}
local template

-- Those that are seen, the oldest first, with the moments when they are over, and those that wait for the next.
local shown, ends, first, last, spare = {}, {}, 1, 0, {}

local function choose(body, amount)
  if amount < 0 then return "Healing" end
  if not body.kind then return "Wound" end
  return amount >= great and "GreatBlow" or "Blow"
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
  part:Find("Move/Text"):GetComponent(TextSkin).Role = TextRole[choose(body, amount)]
  local x, y, z = body.entity:GetClientPosXYZ()
  local seconds = part:GetComponent(KX.Manager.DamageNumberItem):Play {
    posX = x, posY = y + body.entity:GetHitHeight(true) + 0.3, posZ = z,
    prefix = amount < 0 and "+" or "", damageStr = tostring(math.abs(amount)),
    collision = true, sourceId = 0, targetId = body.id,
  }
  -- It would be behind the camera.
  if seconds == 0 then return putAway(part) end
  last = last + 1
  shown[last], ends[last] = part, Time.GameTime + seconds
end

local function update()
  -- All take the same time.
  while first <= last and Time.GameTime >= ends[first] do
    putAway(shown[first])
    shown[first], ends[first], first = nil, nil, first + 1
  end
end

function numbers.start(view)
  template = parts.find(view, "Numbers/Number")
  fight.hurt:Add(add)
  OnFrame:Add(update)
end

function numbers.stop()
  OnFrame:Remove(update)
  fight.hurt:Remove(add)
  shown, ends, first, last, spare = {}, {}, 1, 0, {}
end

return numbers
