-- Asks the keyboard for what cfg/keys.lua says, such as keys.wasPressed "jump" or keys.wasPressed("skills", 3). Whoever writes does
-- nothing else with the keys.

local chosen = require "cfg.keys"

local short = { Return = "⏎", LeftShift = "Shift" }

local keys = {
  --- The keys as they are chosen, by what they do.
  chosen = chosen,
}

local function find(action, number)
  local key = chosen[action] or error("No key is for " .. action, 3)
  return number and key[number] or key
end

function keys.wasPressed(action, number)
  return not TextEntry.IsOn and Keyboard.WasPressed(Key[find(action, number)])
end

function keys.isHeld(action, number)
  return not TextEntry.IsOn and Keyboard.IsHeld(Key[find(action, number)])
end

--- What stands on the key.
function keys.name(action, number)
  local key = find(action, number)
  return short[key] or key:match "^Digit(%d)$" or key
end

return keys
