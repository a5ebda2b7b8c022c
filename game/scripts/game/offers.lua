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

  --- Whether it can be done, and the text doesn't just say why not.
  isPossible = false,
}

-- What looks for something to do, the most urgent first; and the same for a hero who has fallen.
local sources, fallen = {}, {}

-- Where was looked last, and when that is done again.
local looked
local next = 0

local action

--- Adds something that looks from a place for what can be done there. It gives a text, and a function that does it. With the function
--- alone nobody has to be told any more, and with the text alone it says why it can't be done now: then only the former still can.
function offers.add(find, isForFallen)
  table.insert(isForFallen and fallen or sources, find)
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
  local all = hero.body and (hero.body.isDown and fallen or sources)
  -- What he could do before he fell he can't do any more.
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
