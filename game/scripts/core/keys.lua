-- Asks the keyboard for what cfg/keys.lua says, such as keys.wasPressed "jump" or keys.wasPressed("skills", 3). Whoever writes or has a
-- question to answer does nothing else with the keys.

local chosen = require "cfg.keys"

local short = { Return = "⏎", LeftShift = "Shift" }

-- These go to the part of the interface that they have come to, if there is one.
local guiding = { Return = true, Left = true, Right = true, Up = true, Down = true }

local keys = {
  --- The keys as they are chosen, by what they do.
  chosen = chosen,
}

local function find(action, number)
  local key = chosen[action] or error("No key is for " .. action, 3)
  return number and key[number] or key
end

local function isOurs(key)
  return not TextEntry.IsOn and not KX.Manager.MessageBox.IsAnyOpen and not (guiding[key] and EventSystem.Current.Selected)
end

--- Whether a key of the keyboard was pressed for the game, such as "Escape", which can't be chosen.
function keys.heard(key)
  return Keyboard.WasPressed(Key[key]) and isOurs(key)
end

--- Where two keys lead: 1 for the first and -1 for the second, or nil.
function keys.step(on, back)
  return keys.heard(on) and 1 or keys.heard(back) and -1 or nil
end

function keys.wasPressed(action, number)
  return keys.heard(find(action, number))
end

function keys.isHeld(action, number)
  local key = find(action, number)
  return Keyboard.IsHeld(Key[key]) and isOurs(key)
end

--- What stands on the key.
function keys.name(action, number)
  local key = find(action, number)
  return short[key] or key:match "^Digit(%d)$" or key
end

return keys
