-- The stage on which makers look at skills: somebody who casts, a friend and a foe, eight metres apart, and no server.
-- In the developers' console: kx.stage.play "thrown_lantern", or kx.stage.strip "thrown_lantern" for eight moments in one picture.
-- kx.stage.play("thrown_lantern", 100) plays a hundred at once, and kx.stage.at(20) lets it be evening.

local actor = require "game.actor"
local effects = require "game.effects"
local looks = require "cfg.looks"
local numbers = require "game.numbers"
local scenes = require "scene.scenes"
local sky = require "game.sky"

local stage = {}

-- Each stands at x and z of the stage, and looks that way.
local figures = {
  caster = { id = -1, modelId = 204, x = 0, z = 0, yaw = 0 },
  friend = { id = -2, modelId = 202, x = -3, z = 7.4, yaw = 158 },
  foe = { id = -3, modelId = 303, x = 0, z = 8, yaw = 180 },
  keeper = { id = -4, modelId = 304, x = 0, z = 8, yaw = 180 },
}

-- Seconds that a skill is looked at.
local length = 2.4

local function close()
  for _, figure in pairs(figures) do
    if figure.entity then figure:destroy() end
  end
end

--- Waits until all have their bodies.
local function whenDressed(action)
  local function look()
    for _, figure in pairs(figures) do
      if not figure.entity:GetBone "HP_body_hit" then return end
    end
    OnFrame:Remove(look)
    action()
  end
  OnFrame:Add(look)
end

--- Opens the stage, unless it is open; then does something on it.
local function on(action)
  if scenes.name == "stage" and scenes.isReady then return action() end
  local function begin(name)
    scenes.ready:Remove(begin)
    if name ~= "stage" then return end
    local ground = GameObject.Find("Stage").Transform
    for _, figure in pairs(figures) do
      local at = ground:TransformPoint(Vector3(figure.x, 0, figure.z))
      figure.position = { at.X, at.Y, at.Z, ground.EulerAngles.Y + figure.yaw }
      actor.create("Monster", figure)
    end
    figures.foe.kind, figures.keeper.kind = numbers.creatures.hulk, numbers.creatures.keeper
    whenDressed(action)
  end
  scenes.ready:Add(begin)
  if scenes.name ~= "stage" then scenes.open "stage" end
end

-- The numbers from which on skills are those of creatures, and of the keeper.
local creatures, keepers = 100, 104

--- Who uses a skill, and on whom.
local function cast(skill)
  if skill.id > creatures then return skill.id > keepers and figures.keeper or figures.foe, figures.caster end
  return figures.caster, skill.harm < 0 and figures.friend or figures.foe
end

--- One of the two foes is there at a time.
local function meet(skill)
  local isKeeper = cast(skill) == figures.keeper
  figures.keeper.entity.GameObject:SetActive(isKeeper)
  figures.foe.entity.GameObject:SetActive(not isKeeper)
end

local function use(skill)
  local by, target = cast(skill)
  local at = target.entity:GetClientPos()
  by.entity:PlaySkillAnim(by.kind and skill.name or "cast", 0.08, by.kind and 1 or math.min(2, 0.75 / skill.after), false)
  effects.cast(skill, by, target, { x = at.X, y = at.Y, z = at.Z, yaw = 0 })
end

--- Whoever is hit shows it when the skill strikes.
local function strike(skill)
  local by, target = cast(skill)
  effects.over(by)
  effects.hit(skill, target, by)
end

-- What goes on: the skill, how many at once, when they began, and whether they have struck.
local played, count, began, hasStruck

local function watch()
  local since = Time.GameTime - began
  if not hasStruck and since >= played.after then
    hasStruck = true
    strike(played)
  end
  if since < length then return end
  began, hasStruck = Time.GameTime, false
  for _ = 1, count do use(played) end
end

--- Plays a skill over and over, many at once if that is asked for. Without a name it ends.
function stage.play(name, times)
  on(function()
    OnFrame:Remove(watch)
    for _, figure in pairs(figures) do
      figure.entity:DestroyAllEffect()
      effects.over(figure)
    end
    -- The first round begins in the next frame.
    played, count, began, hasStruck = numbers.skills[name], times or 1, -length, true
    if not played then return end
    meet(played)
    OnFrame:Add(watch)
  end)
end

--- Shows the stage in the light of an hour of the valley, from 0 to 24.
function stage.at(hour)
  on(function()
    sky.hear { hour = hour, day_length = 0 }
    sky.show(0)
  end)
end

--- Keeps eight moments of a skill in one picture, called like it.
function stage.strip(name)
  on(function()
    stage.play(name)
    local cast = looks.skills[name].cast
    KX.Utility.Filmstrip.Take(name, math.min(length, (cast.delay or 0) + cast.duration), 8)
  end)
end

scenes.leaving:Add(function()
  if scenes.name == "stage" then
    OnFrame:Remove(watch)
    close()
  end
end)

return stage
