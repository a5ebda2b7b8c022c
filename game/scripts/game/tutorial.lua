-- The tutorial: hints for new players, each shown once, when it is useful and the hero is out of combat. Only the hint on fighting back
-- comes at once.

local bag = require "game.bag"
local fight = require "game.fight"
local hero = require "game.hero"
local guide = require "ui.guide_panel"
local hud = require "ui.hud"
local panels = require "ui.panels"
local settings = require "core.settings"

--- Seconds without hints after a hit, and after a change of the inventory, which may come while the prize wheel still turns. Urgent hints are
--- shown nevertheless.
local calmSeconds, rewardSeconds = 5, 7

-- Seconds between two checks for a hint that is due.
local interval = 0.25

local corner = "World/corner_panel/Buttons/"

-- Whether the hero has been hit since he last used a skill that doesn't heal.
local isStruck = false

--- The hints: when each is due, the interface element that it points at, and the key that replaces a click on that element. "isOver" hides
--- a hint that no longer applies.
local hints = {
  {
    name = "strike", path = "World/skills_panel/Slots/Skill1", key = "skills", number = 1, text = "Strike back", isUrgent = true,
    isDue = function() return isStruck end,
    isOver = function() return not isStruck end,
  },
  {
    name = "bag", path = corner .. "Bag", key = "bag", text = "What you have found lies in your bag",
    isDue = function() return #bag.slots > 1 end,
  },
  {
    name = "bread", path = "World/skills_panel/Slots/Thing1", key = "things", number = 1, text = "You are hurt. Eat something",
    isDue = function() return hero.body.health < hero.body.mostHealth * 0.6 and bag.quickItem(1) and bag.count(bag.quickItem(1).name) > 0 end,
    isOver = function() return hero.body.isDown or hero.body.health == hero.body.mostHealth end,
  },
  {
    name = "book", path = corner .. "Book", key = "book", text = "There are more skills in the book than six",
    isDue = function() return settings.get("learned"):find "fight" ~= nil end,
  },
}

local tutorial = {}

-- The time until which only urgent tutorial hints are shown.
local pausedUntil = 0

local function learn(name)
  local learned = settings.get "learned"
  if not learned:find(name, 1, true) then settings.set("learned", learned .. " " .. name) end
end

local function check()
  local isCalm = Time.RealTime >= pausedUntil
  if not isCalm and not isStruck or guide.isOn() or panels.isAnyOpen() or hud.isHidden then return end
  if isCalm then pausedUntil = Time.RealTime + interval end
  if not hero.body or not hero.body.mostHealth or hero.body.isDown then return end
  for _, lesson in ipairs(hints) do
    if (isCalm or lesson.isUrgent) and not settings.get("learned"):find(lesson.name, 1, true) and lesson.isDue() then
      learn(lesson.name)
      return guide.point(lesson.path, lesson.text, lesson.key, lesson.number, lesson.isOver)
    end
  end
end

function tutorial.start()
  fight.damaged:Add(function(entity, amount, by)
    if amount < 0 then return end
    if entity == hero.body or entity.kind then pausedUntil = Time.RealTime + calmSeconds end
    if entity == hero.body and by then isStruck = true end
  end)
  fight.heroCastStarted:Add(function(skill)
    if skill.damage < 0 then return end
    isStruck = false
    learn "strike"
  end)
  bag.changed:Add(function() pausedUntil = math.max(pausedUntil, Time.RealTime + rewardSeconds) end)
  fight.defeated:Add(function(entity)
    if entity.kind then learn "fight" end
  end)
  OnFrame:Add(check)
end

return tutorial
