-- A stage for viewing skills without a server: a caster, and a friend and an opponent at a distance of eight metres.
-- In the developers' console, kx.stage.play "thrown_lantern" plays a skill, kx.stage.strip "thrown_lantern" saves eight frames of it in one
-- image, kx.stage.play("thrown_lantern", 100) plays a hundred at once, and kx.stage.at(20) sets the hour.

local actor = require "game.actor"
local effects = require "game.effects"
local loading_panel = require "ui.loading_panel"
local looks = require "cfg.looks"
local combat_config = require "game.combat_config"
local scenes = require "scene.scenes"
local day_lighting = require "game.day_lighting"

local stage = {}

-- The characters that show skills, with their position on the stage in metres and their yaw in degrees.
local figures = {
  caster = { id = -1, modelId = 204, x = 0, z = 0, yaw = 0 },
  friend = { id = -2, modelId = 202, x = -3, z = 7.4, yaw = 158 },
  foe = { id = -3, modelId = 303, x = 0, z = 8, yaw = 180 },
  keeper = { id = -4, modelId = 304, x = 0, z = 8, yaw = 180 },
}

-- Seconds between two repetitions of a skill.
local repeatInterval = 2.4

local function close()
  for _, figure in pairs(figures) do
    if figure.entity then figure:destroy() end
  end
end

--- Places the characters on the opened stage.
local function createFigures()
  local ground = GameObject.Find("Stage").Transform
  for _, figure in pairs(figures) do
    local at = ground:TransformPoint(Vector3(figure.x, 0, figure.z))
    figure.position = { at.X, at.Y, at.Z, ground.EulerAngles.Y + figure.yaw }
    actor.create("Monster", figure)
  end
  figures.foe.kind, figures.keeper.kind = combat_config.creatures.hulk, combat_config.creatures.keeper
end

--- Whether all characters of the stage are loaded, and the loading screen has faded out.
local function isVisible()
  if scenes.name ~= "stage" or loading_panel.isOpen then return false end
  for _, figure in pairs(figures) do
    if not figure.entity or not figure.entity:GetBone "HP_body_hit" then return false end
  end
  return true
end

--- Calls a function once the stage is visible. Opens it if necessary. The call is dropped if another scene is opened before.
local function onStage(action)
  if isVisible() then return action() end
  if scenes.name ~= "stage" then scenes.open "stage" end
  local function check()
    if scenes.name == "stage" and not isVisible() then return end
    OnFrame:Remove(check)
    if scenes.name == "stage" then action() end
  end
  OnFrame:Add(check)
end

-- Skills with ids up to these belong to players and to common creatures, those with higher ids to the boss.
local lastPlayerSkill, lastCreatureSkill = 100, 104

--- Returns the caster of a skill on the stage, and its target: the friend for healing, otherwise an opponent.
local function casterAndTarget(skill)
  if skill.id > lastPlayerSkill then return skill.id > lastCreatureSkill and figures.keeper or figures.foe, figures.caster end
  return figures.caster, skill.damage < 0 and figures.friend or figures.foe
end

--- Shows the boss for its own skills, and the common creature for all others. Hides the other one.
local function showOpponent(skill)
  local isKeeper = casterAndTarget(skill) == figures.keeper
  figures.keeper.entity.GameObject:SetActive(isKeeper)
  figures.foe.entity.GameObject:SetActive(not isKeeper)
end

local function use(skill)
  local by, target = casterAndTarget(skill)
  local at = target.entity:GetClientPos()
  by.entity:PlaySkillAnim(by.kind and skill.name or "cast", 0.08, by.kind and 1 or math.min(2, 0.75 / skill.hitDelay), false)
  effects.cast(skill, by, target, { x = at.X, y = at.Y, z = at.Z, yaw = 0 })
end

--- Shows the hit of a skill: ends the afterimages of its caster, and plays its effects on the target.
local function showHit(skill)
  local by, target = casterAndTarget(skill)
  effects.endAfterimages(by)
  effects.hit(skill, target, by)
end

-- The skill that is being shown, the number of simultaneous casts, the game time at which they began, and whether their hit has been shown.
local played, count, began, hasStruck

local function watch()
  local since = Time.GameTime - began
  if not hasStruck and since >= played.hitDelay then
    hasStruck = true
    showHit(played)
  end
  if since < repeatInterval then return end
  began, hasStruck = Time.GameTime, false
  for _ = 1, count do use(played) end
end

--- Repeats a skill every few seconds, until the next call. Without a name, only ends the previous skill.
--- @param times the number of simultaneous casts; 1 by default
function stage.play(name, times)
  onStage(function()
    OnFrame:Remove(watch)
    for _, figure in pairs(figures) do
      figure.entity:DestroyAllEffect()
      effects.endAfterimages(figure)
    end
    -- The first repetition begins in the next frame.
    played, count, began, hasStruck = combat_config.skills[name], times or 1, -repeatInterval, true
    if not played then return end
    showOpponent(played)
    OnFrame:Add(watch)
  end)
end

--- Opens the stage if necessary, and sets its lighting to an hour from 0 to 24.
function stage.at(hour)
  onStage(function()
    day_lighting.setTime { hour = hour, day_length = 0 }
    day_lighting.show(0)
  end)
end

--- Saves eight frames of one cast in an image with the name of the skill, among the player's screenshots.
function stage.strip(name)
  onStage(function()
    stage.play(name)
    local cast = looks.skills[name].cast
    KX.Utility.Filmstrip.Take(name, math.min(repeatInterval, (cast.delay or 0) + cast.duration), 8)
  end)
end

scenes.ready:Add(function(name)
  if name == "stage" then createFigures() end
end)

scenes.leaving:Add(function()
  if scenes.name == "stage" then
    OnFrame:Remove(watch)
    close()
  end
end)

return stage
