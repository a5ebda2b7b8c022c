-- The target that the interface shows: the creature that the player has selected or hit last. Without one, the first creature that attacks
-- the hero. Skills are aimed at a selected target, otherwise game/fight.lua chooses the nearest.

local actor = require "game.actor"
local fight = require "game.fight"
local hero = require "game.hero"
local hud = require "ui.hud"
local skills = require "game.skills"

-- The distance from the hero at which a target is lost, in metres.
local maxDistance = 30

-- The longest range of a player's skill, in metres. Beyond it, hits on others replace a selected target.
local maxSkillRange = 0
for _, skill in ipairs(skills.all) do maxSkillRange = math.max(maxSkillRange, skill.range) end

local target = {
  --- The table of the entity that is the hero's target; nil without one.
  body = nil,

  --- Raised when the hero's target changes; with its table or nil.
  changed = Event(),
}

-- Whether the target is locked, so that hits on others don't change it.
local isKept = false

--- Sets the target, or nil for none. A new target counts as neither selected by the player nor locked.
function target.choose(body)
  if target.body == body then return end
  target.body, fight.target, fight.isTargetSelected, isKept = body, body, false, false
  target.changed:Run(body)
end

local function distance(body)
  return Vector3.Distance(hero.place(), body.entity:GetClientPos())
end

--- Sets the target as the player's choice: skills are aimed at it while it is in range.
function target.select(body)
  target.choose(body)
  fight.isTargetSelected = body ~= nil
end

--- Selects the next farther creature as the target. After the farthest one, or without a target, selects the nearest.
function target.next()
  local foes = {}
  for _, body in pairs(actor.all) do
    if body.kind and not body.isDown and distance(body) < maxDistance then foes[#foes + 1] = body end
  end
  table.sort(foes, function(a, b) return distance(a) < distance(b) end)
  local at = 0
  for i, body in ipairs(foes) do
    if body == target.body then at = i end
  end
  target.select(foes[at % math.max(1, #foes) + 1])
end

-- ---- Called by the client ----

function hero.Hero:nextEnemy()
  target.next()
end

hero.Hero.server = {
  --- Locks the current target, if any, so that hits on others don't change it.
  lockTarget = function()
    if not target.body then return end
    fight.isTargetSelected, isKept = true, true
    hud.notify(("The %s stays your target"):format(target.body.name), 3)
  end,
}

function target.start()
  fight.damaged:Add(function(body, amount, by)
    if amount <= 0 or isKept then return end
    local isSelected = fight.isTargetSelected and distance(target.body) <= maxSkillRange
    if by == hero.body and body.kind and not body.isDown and not isSelected then target.choose(body) end
    -- Without a target, the first attacker becomes the target.
    if body == hero.body and by and by.kind and not by.isDown and not target.body then target.choose(by) end
  end)
  fight.defeated:Add(function(body)
    if body == target.body then target.choose(nil) end
  end)
  actor.despawning:Add(function(body)
    if body == target.body then target.choose(nil) end
  end)
  OnFrame:Add(function()
    if target.body and hero.body and distance(target.body) > maxDistance then target.choose(nil) end
  end)
end

return target
