-- Whom the hero has in view: the one that the player chose, or else struck last.

local actor = require "game.actor"
local fight = require "game.fight"
local hero = require "game.hero"
local hud = require "ui.hud"

-- Whoever is further away is out of view, in metres.
local sight = 30

local target = {
  --- His table, while there is one.
  body = nil,

  --- Another one is in view, or none.
  changed = Event(),
}

-- Whether the one in view stays there, whoever else is struck.
local isKept = false

--- Takes somebody into view; nil lets go.
function target.choose(body)
  if target.body == body then return end
  target.body, fight.inView, isKept = body, body, false
  target.changed:Run(body)
end

local function distance(body)
  return Vector3.Distance(hero.place(), body.entity:GetClientPos())
end

--- Goes on to the next foe, from the nearest outwards.
function target.next()
  local foes = {}
  for _, body in pairs(actor.all) do
    if body.kind and not body.isDown and distance(body) < sight then foes[#foes + 1] = body end
  end
  table.sort(foes, function(a, b) return distance(a) < distance(b) end)
  local at = 0
  for i, body in ipairs(foes) do
    if body == target.body then at = i end
  end
  target.choose(foes[at % math.max(1, #foes) + 1])
end

-- ---- What the client asks of the hero ----

function hero.Hero:nextEnemy()
  target.next()
end

hero.Hero.server = {
  --- Keeps this foe in view.
  lockTarget = function()
    if not target.body then return end
    isKept = true
    hud.say(target.body.name .. " stays in view", 3)
  end,
}

function target.start()
  fight.hurt:Add(function(body, amount, by)
    if amount <= 0 or isKept then return end
    if by == hero.body and body.kind and not body.isDown then target.choose(body) end
    -- Whoever strikes out of the dark is seen at once.
    if body == hero.body and by and by.kind and not by.isDown and not target.body then target.choose(by) end
  end)
  fight.fell:Add(function(body)
    if body == target.body then target.choose(nil) end
  end)
  actor.left:Add(function(body)
    if body == target.body then target.choose(nil) end
  end)
  OnFrame:Add(function()
    if target.body and hero.body and distance(target.body) > sight then target.choose(nil) end
  end)
end

return target
