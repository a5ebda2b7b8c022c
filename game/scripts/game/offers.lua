-- What can be done where the hero stands. One key does it, and the screen says what it would be.

local hero = require "game.hero"
local numbers = require "game.numbers"

-- Seconds between two looks.
local interval = 0.15

local offers = {
  --- How near one must be to a thing to do something with it.
  reach = numbers.people.hand,

  --- What can be done now, in words; nothing if there is nothing, or if it has been read long enough.
  text = nil,
}

-- What looks for something to do, the most urgent first; and the same for a hero who has fallen.
local sources, fallen = {}, {}

local action
local next = 0

--- Adds something that looks from a place for what can be done there. It gives a text, and a function that does it. With the text
--- alone it says why it can't be done now, and with the function alone nobody has to be told any more.
function offers.add(find, isForFallen)
  table.insert(isForFallen and fallen or sources, find)
end

--- Whether it can be done, and not just why it can't.
function offers.isPossible()
  return action ~= nil
end

--- Does it. False when there is nothing to do.
function offers.take()
  if not action then return false end
  local taken = action
  offers.text, action, next = nil, nil, 0
  taken()
  return true
end

local function look()
  if Time.RealTime < next then return end
  next = Time.RealTime + interval
  offers.text, action = nil, nil
  if not hero.body then return end
  local at = hero.place()
  for _, find in ipairs(hero.body.isDown and fallen or sources) do
    offers.text, action = find(at)
    if offers.text or action then return end
  end
end

function offers.start()
  OnFrame:Add(look)
end

return offers
