-- Interactions at the hero's position. One key performs the most important one, and the screen shows a prompt for it.

local hero = require "game.hero"
local combat_config = require "game.combat_config"

-- Seconds between two checks for an interaction.
local interval = 0.15

local interactions = {
  --- The maximum distance between the hero and an object for an interaction, in metres. Less than that of the server: a running hero goes on for
  --- up to an interval until the prompt disappears.
  reach = combat_config.players.interactionRange - 0.6,

  --- The current prompt, or nil. Without one, there may still be an interaction.
  text = nil,

  --- Whether the prompt offers an interaction. If not, it only informs the player, for example why an interaction isn't possible.
  isPossible = false,

  --- The table of the entity or object that the interaction is with; nil for none.
  partner = nil,

  --- The table of the entity or object that the player has clicked last; nil after an interaction or a click on the ground. An interaction with
  --- it has priority.
  clicked = nil,
}

-- Functions that find an interaction, in order of priority; the second list is for a defeated hero.
local sources, defeatedSources = {}, {}

-- Functions that return objects which react to clicks.
local objectSources = {}

-- The list that was last searched for an interaction: sources or defeatedSources.
local checkedSources

-- The time of the next check for an interaction. When the hero is defeated or revived, the check is done at once.
local nextCheck = 0

local action

--- Adds a function that finds an interaction. It takes the hero's position, and returns a prompt and an action, or nil. If the interaction is
--- with an entity or an object that reacts to clicks, its table is the third result. An action without a prompt is available but not shown. A
--- prompt without an action only informs the player, for example why the interaction isn't possible.
--- Functions that were added earlier have priority, even if they return only a prompt.
--- @param isForDefeated whether the function is called only while the hero is defeated; by default, only while he isn't
function interactions.add(find, isForDefeated)
  table.insert(isForDefeated and defeatedSources or sources, find)
end

--- Adds a function that returns a list of objects which react to clicks. Each object is a table with its "place" on the ground, the position
--- of its "top", and its "radius" in metres. A click on it leads the hero there.
function interactions.addObjects(find)
  table.insert(objectSources, find)
end

--- Returns an iterator over the tables of the objects that react to clicks.
function interactions.objects()
  return coroutine.wrap(function()
    for _, find in ipairs(objectSources) do
      for _, object in ipairs(find()) do coroutine.yield(object) end
    end
  end)
end

--- Performs the current interaction. Returns false if there is none.
function interactions.perform()
  if not action then return false end
  local taken = action
  interactions.text, interactions.partner, interactions.clicked, action, nextCheck = nil, nil, nil, nil, 0
  taken()
  return true
end

local function update()
  local all = hero.body and (hero.body.isDown and defeatedSources or sources)
  -- After a defeat or a revive, the previous interaction is no longer valid.
  if all == checkedSources and Time.RealTime < nextCheck then return end
  checkedSources, nextCheck = all, Time.RealTime + interval
  interactions.text, interactions.isPossible, interactions.partner, action = nil, false, nil, nil
  if not all then return end
  local at = hero.place()
  for _, find in ipairs(all) do
    local text, act, partner = find(at)
    local isClicked = act and partner and partner == interactions.clicked
    if isClicked or act and not action and not (text and interactions.text) then
      interactions.text, interactions.isPossible, interactions.partner, action = text or interactions.text, text ~= nil, partner, act
      if isClicked or not interactions.clicked then return end
    elseif not action then
      interactions.text = interactions.text or text
    end
  end
end

function interactions.start()
  OnFrame:Add(update)
end

return interactions
