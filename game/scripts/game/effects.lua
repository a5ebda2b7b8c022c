-- Shows what skills and blows look like, as cfg/looks.lua says.

local looks = require "cfg.looks"

local effects = {}

-- Each play has a name and a number of its own.
local played = 0

--- Plays one look on somebody; with whom it is meant for, if anybody, and the place it is aimed at.
function effects.show(look, body, target, place)
  if not look or not body.entity then return end
  look.__index = look
  played = played + 1
  local at = target and target.entity
  body.entity:PlayEffect(look.effect .. played, setmetatable({
    instanceId = played,
    zhangxinleiInfo = { start = body.entity, target = at },
    EffectSelfMoveBaseTarget = at,
    youhunInfo = { target = at },
    bezierPathInfo = { targetPos = place },
    flyTarget = at and at.positionAgent,
  }, look))
end

--- Somebody begins a skill.
function effects.cast(skill, body, target, place)
  local look = looks.skills[skill.name]
  if look then effects.show(look.cast, body, target, place) end
end

--- A blow of a skill lands on somebody.
function effects.hit(skill, body, by)
  effects.show(by and by.kind and looks.blow.foe or looks.blow.friend, body)
  local look = skill and looks.skills[skill.name]
  if look then effects.show(look.hit, body, by) end
end

return effects
