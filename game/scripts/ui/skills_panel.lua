-- The quick slots: equipped skills and items with their keys and cooldowns, and above them the cast bar.

local bag = require "game.bag"
local fight = require "game.fight"
local hero = require "game.hero"
local hud = require "ui.hud"
local keys = require "core.keys"
local messages = require "core.messages"
local combat_config = require "game.combat_config"
local panels = require "ui.panels"
local parts = require "ui.parts"
local skills = require "game.skills"

local SkillSlot, ItemSlot = Velmora.Panel.SkillSlot, Velmora.Panel.ItemSlot
local manager, clock = KX.AppFacade.uiManager, KX.AppFacade.gameManager

-- The minimum time between the start of a skill and its hit for which the cast bar is shown, in seconds.
local minCastBarTime = 1

local screen = { onEscape = hud.onEscape }
local view
local slots = {}

--- Starts the cooldown display of a skill, if it is equipped.
local function showCooldown(skill)
  for i, name in ipairs(skills.equipped) do
    if name == skill.name then slots[i]:SetSkillNt(clock:GameTime() + fight.remainingCooldown(skill)) end
  end
end

-- The time of the hit that the cast bar counts down to; nil without a cast bar.
local hitTime

local function begin(skill)
  showCooldown(skill)
  if skill.hitDelay < minCastBarTime then return end
  hitTime = Time.GameTime + skill.hitDelay
  parts.write(view, "Cast/Name", skill.title)
  messages.send("PLAYER_START_SPELL", { startTime = math.floor(clock:GameTime() * 1000), spellTime = skill.hitDelay })
end

local function watch()
  if not hitTime or Time.GameTime < hitTime and hero.body and not hero.body.isDown then return end
  hitTime = nil
  messages.send "PLAYER_STOP_SPELL"
end

local function use(name)
  if not fight.use(name) then ThemeSounds.Play(SoundRole.Refused) end
end

local function showSkills()
  for i, slot in ipairs(slots) do
    local name = skills.equipped[i]
    slot.GameObject:SetActive(name ~= nil)
    if name then
      local skill = combat_config.skills[name]
      slot:SetSkillInfo(skill.id, skill.cooldown)
      slot.actionUseSkill = function() use(name) end
      slot.actionCDEnd = function() ThemeSounds.Play(SoundRole.Ready) end
      local icon = parts.get(slot, "Icon", Image)
      icon.Color = Color.White
      manager:LoadSprite(icon, "icons", name)
      if fight.remainingCooldown(skill) > 0 then showCooldown(skill) end
    end
  end
end

local function useThing(slot)
  local thing = bag.quickItem(slot)
  local isDone, why = false, "There is nothing at hand"
  if thing then isDone, why = bag.use(thing) end
  if isDone then return end
  ThemeSounds.Play(SoundRole.Refused)
  if why then hud.notify(why, 3) end
end

local function showThings()
  for i = 1, 2 do
    local slot, thing = parts.find(view, "Slots/Thing" .. i), bag.quickItem(i)
    local icon, count = parts.get(slot, "Icon", Image), thing and bag.count(thing.name) or 0
    icon.Color = Color(1, 1, 1, not thing and 0 or count > 0 and 1 or 0.35)
    parts.get(slot, "Count", Label).Text = thing and tostring(count) or ""
    if thing then manager:LoadSprite(icon, "icons", thing.name) end
  end
end

--- Shows the keys of the quick slots, except during touch input.
local function showKeys(isByTouch)
  local function show(slot, name)
    parts.show(view, slot .. "/Key", not isByTouch)
    parts.write(view, slot .. "/Key", name)
  end
  for i = 1, #slots do show("Slots/Skill" .. i, keys.name("skills", i)) end
  for i = 1, 2 do show("Slots/Thing" .. i, keys.name("things", i)) end
end

local function readKeys()
  watch()
  if panels.isAnyOpen() then return end
  for i = 1, 2 do
    if keys.wasPressed("things", i) then useThing(i) end
  end
  for i, name in ipairs(skills.equipped) do
    if keys.wasPressed("skills", i) then use(name) end
  end
end

function screen.onCreate(made)
  view = made
  for i = 1, #keys.chosen.skills do
    slots[i] = parts.get(view, "Slots/Skill" .. i, SkillSlot)
    slots[i]:SetSlotInfo(i, true, false)
  end
  for i = 1, 2 do
    parts.onClick(view, "Slots/Thing" .. i, function() useThing(i) end)
    parts.get(view, "Slots/Thing" .. i, ItemSlot):InitItemInfo(bag.meals, 0, false)
  end
  showSkills()
  showThings()
  showKeys(EventSystem.Current.IsByTouch)
  hud.inputChanged:Add(showKeys)
  skills.changed:Add(showSkills)
  bag.changed:Add(showThings)
  fight.heroCastStarted:Add(begin)
  OnFrame:Add(readKeys)
end

function screen.onDestroy()
  fight.heroCastStarted:Remove(begin)
  hud.inputChanged:Remove(showKeys)
  OnFrame:Remove(readKeys)
  skills.changed:Remove(showSkills)
  bag.changed:Remove(showThings)
  slots, hitTime = {}, nil
end

return screen
