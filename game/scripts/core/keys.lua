-- Keyboard input by action, as bound in cfg/key_bindings.lua: keys.wasPressed "jump" or keys.wasPressed("skills", 3).
-- Ignores all keys while the player is typing text or a message box is open.

local chosen = require "cfg.key_bindings"

local short = { Return = "⏎", LeftShift = "Shift" }

-- Keys that navigate the interface: the game ignores them while a control is selected.
local guiding = { Return = true, Left = true, Right = true, Up = true, Down = true }

local keys = {
  --- The configured key bindings by action: the name of a key, or a list with a key for each number, such as that of a quick slot.
  chosen = chosen,
}

local function find(action, number)
  local key = chosen[action] or error("there is no key for " .. tostring(action) .. " in cfg/key_bindings.lua", 3)
  return number and key[number] or key
end

local function isOurs(key)
  return not TextEntry.IsOn and not KX.Manager.MessageBox.IsAnyOpen and not (guiding[key] and EventSystem.Current.Selected)
end

--- Whether a key was pressed in this frame; false while the key is ignored. For keys with a binding, use keys.wasPressed.
--- @param key its name, such as "Escape"
function keys.wasKeyPressed(key)
  return Keyboard.WasPressed(Key[key]) and isOurs(key)
end

--- Takes the names of two keys. Returns 1 if the first was pressed in this frame, -1 if the second was, and nil without either.
function keys.step(on, back)
  return keys.wasKeyPressed(on) and 1 or keys.wasKeyPressed(back) and -1 or nil
end

function keys.wasPressed(action, number)
  return keys.wasKeyPressed(find(action, number))
end

function keys.isHeld(action, number)
  local key = find(action, number)
  return Keyboard.IsHeld(Key[key]) and isOurs(key)
end

--- Returns the label of a key on the player's keyboard. Keys are named after their positions on an English one.
local function label(key)
  if short[key] or key:find "^Digit" then return short[key] or key:match "%d" end
  local letter = Keyboard.GetLabel(Key[key])
  return letter ~= "" and letter or key
end

--- Returns the label of the key that is bound to an action. The number is required if the action has a list of keys.
function keys.name(action, number)
  return label(find(action, number))
end

--- Returns the labels of the four keys that move the hero, such as "W A S D".
function keys.movement()
  return ("%s %s %s %s"):format(label "W", label "A", label "S", label "D")
end

return keys
