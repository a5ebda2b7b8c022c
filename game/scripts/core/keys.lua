-- Asks the keyboard for what cfg/keys.lua says, such as keys.wasPressed "jump" or keys.wasPressed("skills", 3).

local chosen = require "cfg.keys"

local short = { Return = "⏎", LeftShift = "Shift" }

local keys = {}

local function find(action, number)
  local key = chosen[action] or error("No key is for " .. action, 3)
  return number and key[number] or key
end

function keys.wasPressed(action, number)
  return Keyboard.WasPressed(Key[find(action, number)])
end

function keys.isHeld(action, number)
  return Keyboard.IsHeld(Key[find(action, number)])
end

--- What stands on the key.
function keys.name(action, number)
  local key = find(action, number)
  return short[key] or key:match "^Digit(%d)$" or key
end

return keys
