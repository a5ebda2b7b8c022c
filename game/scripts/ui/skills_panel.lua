-- The skills at hand, with their keys and how long each has to wait, and over them the skill that the hero is at.

local fight = require "game.fight"
local hud = require "ui.hud"
local keys = require "core.keys"
local numbers = require "game.numbers"
local panels = require "ui.panels"
local parts = require "ui.parts"

local SkillSlot = Velmora.Panel.SkillSlot
local manager, clock = KX.AppFacade.uiManager, KX.AppFacade.gameManager

local skills = { onEscape = hud.onEscape }
local view
local slots = {}

--- Tells each slot when its skill is ready.
local function await(skill)
  for i, name in ipairs(fight.worn) do
    if name == skill.name then slots[i]:SetSkillNt(clock:GameTime() + fight.wait(skill)) end
  end
end

local function use(name)
  if not fight.use(name) then ThemeSounds.Play(SoundRole.Refused) end
end

local function showSkills()
  for i, slot in ipairs(slots) do
    local name = fight.worn[i]
    slot.GameObject:SetActive(name ~= nil)
    if name then
      local skill = numbers.skills[name]
      slot:SetSkillInfo(skill.id, skill.cooldown)
      slot.actionUseSkill = function() use(name) end
      slot.actionCDEnd = function() ThemeSounds.Play(SoundRole.Ready) end
      local icon = slot.Transform:Find("Icon"):GetComponent(Image)
      icon.Color = Color.White
      manager:LoadSprite(icon, "icons", name)
      if fight.wait(skill) > 0 then await(skill) end
    end
  end
end

local function listen()
  if panels.isAnyOpen() then return end
  for i, name in ipairs(fight.worn) do
    if keys.wasPressed("skills", i) then use(name) end
  end
end

function skills.onCreate(made)
  view = made
  for i = 1, #require("cfg.keys").skills do
    slots[i] = parts.get(view, "Slots/Skill" .. i, SkillSlot)
    slots[i]:SetSlotInfo(i, true, false)
    parts.write(view, "Slots/Skill" .. i .. "/Key", keys.name("skills", i))
  end
  for i = 1, 2 do parts.write(view, "Slots/Thing" .. i .. "/Key", keys.name("things", i)) end
  showSkills()
  fight.began:Add(await)
  OnFrame:Add(listen)
end

function skills.onDestroy()
  fight.began:Remove(await)
  OnFrame:Remove(listen)
  slots = {}
end

return skills
