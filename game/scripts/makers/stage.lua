-- The stage on which makers look at skills: somebody who casts, a friend and a foe, eight metres apart, and no server.
-- In the developers' console: kx.stage.play "thrown_lantern", or kx.stage.strip "thrown_lantern" for eight moments in one picture.

local actor = require "game.actor"
local effects = require "game.effects"
local numbers = require "game.numbers"
local scenes = require "scene.scenes"

local stage = {}

local figures = {
  caster = { id = -1, modelId = 204, position = { 0, 0, 0, 0 } },
  friend = { id = -2, modelId = 202, position = { -3, 0, 7.4, 158 } },
  foe = { id = -3, modelId = 303, position = { 0, 0, 8, 180 } },
}

-- Seconds that a skill is looked at.
local length = 2.4

-- How many times in a second game time stands at the moment of a picture. Frames without a graphics card take long.
local slowly = 0.12

local function close()
  for _, figure in pairs(figures) do
    if figure.entity then figure:destroy() end
  end
end

--- Opens the stage, unless it is open; then does something on it.
local function on(action)
  if scenes.name == "stage" and scenes.isReady then return action() end
  local function begin(name)
    scenes.ready:Remove(begin)
    if name ~= "stage" then return end
    for _, figure in pairs(figures) do actor.create("Monster", figure) end
    figures.foe.kind = numbers.creatures.hulk
    action()
  end
  scenes.ready:Add(begin)
  if scenes.name ~= "stage" then scenes.open "stage" end
end

local function use(name)
  local skill = numbers.skills[name]
  local target = skill.harm < 0 and figures.friend or figures.foe
  local at = target.entity:GetClientPos()
  local place = { x = at.X, y = at.Y, z = at.Z, yaw = 0 }
  figures.caster.entity:PlaySkillAnim("cast", 0.08, math.min(2, 0.75 / skill.after), false)
  effects.cast(skill, figures.caster, target, place)
  return skill, target
end

--- Whoever is hit shows it when the skill strikes.
local function strike(skill, target)
  if skill.harm > 0 then effects.hit(skill, target, figures.caster) end
end

-- What goes on: the skill, when it began, and whether it has struck.
local played, began, hasStruck

local function watch()
  local since = Time.GameTime - began
  if not hasStruck and since >= numbers.skills[played].after then
    hasStruck = true
    strike(numbers.skills[played], numbers.skills[played].harm < 0 and figures.friend or figures.foe)
  end
  if since < length then return end
  began, hasStruck = Time.GameTime, false
  use(played)
end

--- Plays a skill over and over. Without a name it ends.
function stage.play(name)
  on(function()
    OnFrame:Remove(watch)
    played, began, hasStruck = name, Time.GameTime, false
    if not name then return end
    use(name)
    OnFrame:Add(watch)
  end)
end

--- Keeps eight moments of a skill in one picture, called like it.
function stage.strip(name)
  stage.play(nil)
  on(function()
    Time.TimeScale = slowly
    stage.play(name)
    KX.Utility.Filmstrip.Take(name, length * 0.8, 8, function() Time.TimeScale = 1 end)
  end)
end

scenes.leaving:Add(function()
  if scenes.name == "stage" then
    OnFrame:Remove(watch)
    close()
  end
end)

return stage
