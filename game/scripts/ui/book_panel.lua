-- The skill book: all skills along an arc, and the six quick slots with the equipped ones.

local hud = require "ui.hud"
local keys = require "core.keys"
local looks = require "cfg.looks"
local panels = require "ui.panels"
local parts = require "ui.parts"
local skills = require "game.skills"
local item_view = require "ui.item_view"

local manager = KX.AppFacade.uiManager

local screen = { onEscape = panels.onEscape }
local view, arc
local rows, slots = {}, {}
local chosen

--- Returns a skill's damage or healing and its cooldown, as text.
local function describeUse(skill)
  local what = skill.damage < 0 and ("Heals %d"):format(-skill.damage) or ("Strikes for %d"):format(skill.damage)
  return ("%s, ready again after %g s"):format(what, skill.cooldown)
end

local function choose(number)
  chosen = math.max(1, math.min(number, #rows))
  for i, row in ipairs(rows) do row:GetComponent(UITab).isOn = i == chosen end
  local skill = skills.all[chosen]
  item_view.describe(view, { name = skill.name, title = skill.title, sentence = looks.skills[skill.name].sentence })
end

--- Scrolls the arc of skills so that the selected one is in its middle, as far as possible.
local function reveal()
  local first = math.max(0, math.min(chosen - 1 - arc.maxElementPerPage // 2, #rows - arc.maxElementPerPage))
  arc.endPos = Vector2(arc.endPos.X, arc.offset + first * arc.cellHeight)
end

local function equip(slot, number)
  skills.equip(slot, skills.all[number].name)
  ThemeSounds.Play(SoundRole.Taken)
end

--- Shows the equipped skills in the quick slots, and greys out all others in the arc of skills.
local function showEquipped()
  local isEquipped = {}
  for i, slot in ipairs(slots) do
    manager:LoadSprite(parts.get(slot, "Icon", Image), "icons", skills.equipped[i])
    isEquipped[skills.equipped[i]] = true
  end
  for i, row in ipairs(rows) do parts.get(row, "Picture/Icon", KX.Game.GameObjectGrayState):SetGray(not isEquipped[skills.all[i].name]) end
end

--- Lets the player drag a skill from its row in the list to a quick slot. The number is the skill's index in skills.all.
local function enableDragging(row, number)
  local pan, dragged = parts.get(row, "Picture", Velmora.Panel.TouchPan), parts.find(view, "Dragged")
  local function findSlot()
    for i, slot in ipairs(slots) do
      if slot:ContainsScreenPoint(pan.pos) then return i end
    end
  end
  local function follow()
    local _, point = view.Transform:TryFindPoint(pan.pos)
    dragged.AnchoredPosition = point
    local over = findSlot()
    for i, slot in ipairs(slots) do slot:GetComponent(UITab).isOn = i == over end
  end
  pan.actionClick = function() choose(number) end
  pan.actionDragBegin = function()
    choose(number)
    manager:LoadSprite(dragged:GetComponent(Image), "icons", skills.all[number].name)
    dragged.GameObject:SetActive(true)
    follow()
  end
  pan.actionDrag = follow
  pan.actionDragEnd = function()
    dragged.GameObject:SetActive(false)
    local slot = findSlot()
    if slot then equip(slot, number) end
    for _, other in ipairs(slots) do other:GetComponent(UITab).isOn = false end
  end
end

local function addRow(number, skill)
  local row = parts.copy(parts.find(view, "Panel/Skills/Content/Skill"))
  rows[number], row.GameObject.Name = row, skill.name
  parts.get(row, "Name", Label).Text = skill.title
  parts.get(row, "Use", Label).Text = describeUse(skill)
  row:GetComponent(UITab).actionClick = function() choose(number) end
  manager:LoadSprite(parts.get(row, "Picture/Icon", Image), "icons", skill.name)
  enableDragging(row, number)
end

--- Shows the keys of the quick slots, except during touch input.
local function showKeys(isByTouch)
  parts.write(view, "Panel/Chosen/Caption", isByTouch and "Drag a skill into its place" or "Drag a skill into its place, or press its key")
  for i, slot in ipairs(slots) do
    parts.show(slot, "Key", not isByTouch)
    parts.get(slot, "Key", Label).Text = keys.name("skills", i)
  end
end

local function readKeys()
  if not panels.isOnTop(view) then return end
  local step = keys.step("Down", "Up")
  if step then
    choose(chosen + step)
    reveal()
  end
  for i = 1, #slots do
    if keys.wasPressed("skills", i) then equip(i, chosen) end
  end
end

function screen.onCreate(made)
  view, rows, slots = made, {}, {}
  arc = parts.get(view, "Panel/Skills", KX.Utility.AnnularScroll)
  for i = 1, #skills.equipped do
    slots[i] = parts.find(view, "Panel/Chosen/Slots/Slot" .. i)
    slots[i]:GetComponent(UITab).actionClick = function() equip(i, chosen) end
  end
  for i, skill in ipairs(skills.all) do addRow(i, skill) end
  choose(1)
  showEquipped()
  showKeys(EventSystem.Current.IsByTouch)
  hud.inputChanged:Add(showKeys)
  skills.changed:Add(showEquipped)
  OnFrame:Add(readKeys)
end

function screen.onDestroy()
  hud.inputChanged:Remove(showKeys)
  skills.changed:Remove(showEquipped)
  OnFrame:Remove(readKeys)
end

return screen
