-- The numbers that rise from those who are struck or healed.

local fight = require "game.fight"
local hero = require "game.hero"
local parts = require "ui.parts"

local manager = KX.AppFacade.uiManager
local toInterface = KX.Utility.PUtil.WorldToUI

-- How long one is seen, in seconds, and how far it rises meanwhile, in metres.
local lasts, rise = 0.9, 0.9

local colors = { foe = Color(1, 0.82, 0.48), hero = Color(1, 0.38, 0.3), healed = Color(0.66, 0.89, 0.42) }

local wounds = {}
local template

-- Those that are seen, with the place and the moment where they began, and the labels that wait for the next.
local shown, spare = {}, {}

local function add(body, amount)
  if amount == 0 then return end
  local label = table.remove(spare) or parts.copy(template)
  local text = label:Find("Text"):GetComponent(Label)
  text.Text = tostring(math.abs(amount))
  text.Color = amount < 0 and colors.healed or body == hero.body and colors.hero or colors.foe
  label.GameObject:SetActive(true)
  shown[label] = { at = body.entity.headNode.Position, since = Time.GameTime }
end

local function update()
  local toScreen, now = manager.World2UI, Time.GameTime
  for label, wound in pairs(shown) do
    local share = (now - wound.since) / lasts
    if share >= 1 then
      shown[label] = nil
      label.GameObject:SetActive(false)
      spare[#spare + 1] = label
    else
      local point = toInterface(wound.at + Vector3(0, 0.2 + rise * (1 - (1 - share) ^ 2), 0), toScreen)
      -- It springs up, and shrinks as it goes.
      local size = point.W < 0.3 and 0 or math.min(1, share * 8 + 0.3) * math.min(1, (1 - share) * 4)
      label.LocalScale = Vector3(size, size, size)
      if size > 0 then label.Position = Vector3(point.X / point.W, point.Y / point.W, 0) end
    end
  end
end

function wounds.start(view)
  template = parts.find(view, "Wounds/Wound")
  template.GameObject:SetActive(false)
  fight.hurt:Add(add)
  OnLateFrame:Add(update)
end

function wounds.stop()
  OnLateFrame:Remove(update)
  fight.hurt:Remove(add)
  shown, spare = {}, {}
end

return wounds
