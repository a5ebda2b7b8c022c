-- Interactions at the hero's position. One key performs the most important one, and the screen shows a prompt for it.

local hero = require "game.hero"
local numbers = require "game.numbers"

-- Seconds between two checks.
local interval = 0.15

local offers = {
  --- The maximum distance of an interaction, in metres.
  reach = numbers.people.hand,

  --- The prompt; nil if there is no interaction, or if it no longer needs one.
  text = nil,

  --- Whether the interaction is possible. Otherwise, the prompt says why not.
  isPossible = false,
}

-- Functions that find an interaction, in order of priority; the second list is for a defeated hero.
local sources, fallen = {}, {}

-- The list that was used last, and the time of the next check.
local looked
local next = 0

local action

--- Adds a function that looks for an interaction at a position. It returns a prompt and an action. Without the prompt, the action is
--- available but not shown; without the action, the prompt says why it isn't possible, and a hidden action of another function may still
--- apply.
function offers.add(find, isForFallen)
  table.insert(isForFallen and fallen or sources, find)
end

--- Performs the interaction. Returns false if there is none.
function offers.take()
  if not action then return false end
  local taken = action
  offers.text, action, next = nil, nil, 0
  taken()
  return true
end

local function look()
  local all = hero.body and (hero.body.isDown and fallen or sources)
  -- After a defeat or a revive, the previous interaction is no longer valid.
  if all == looked and Time.RealTime < next then return end
  looked, next = all, Time.RealTime + interval
  offers.text, offers.isPossible, action = nil, false, nil
  if not all then return end
  local at = hero.place()
  for _, find in ipairs(all) do
    local text, act = find(at)
    if act and not (text and offers.text) then
      offers.text, offers.isPossible, action = text or offers.text, text ~= nil, act
      return
    end
    offers.text = offers.text or text
  end
end

function offers.start()
  OnFrame:Add(look)
end

return offers
