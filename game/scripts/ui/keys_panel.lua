-- The list of key bindings, from cfg/key_bindings.lua.

local hud = require "ui.hud"
local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"

--- The rows of the list. Each has a caption, and an action in cfg/key_bindings.lua whose keys are shown. Any other text is shown as it is, and a
--- function is called for the text.
local rows = {
  { "Run", keys.movement },
  { "Look around, nearer or from afar", "Drag, wheel" },
  { "Walk slowly", "walk" },
  { "Jump", "jump" },
  { "Spread the wings, high above the ground", "jump", again = true },
  { "Light, speak, open, ride, help", "hand" },
  { "Use a skill", "skills" },
  { "Aim at the next foe", "target" },
  { "Eat and drink", "things" },
  { "Bag", "bag" },
  { "Book of skills", "book" },
  { "Mirror", "mirror" },
  { "Write to others", "speak" },
  { "Speak, as long as it is held", "voice" },
}

local screen = { onEscape = panels.onEscape }

--- The labels that show the keys, one for each row.
local values = {}

local function name(row)
  if type(row[2]) == "function" then return row[2]() end
  local chosen = keys.chosen[row[2]]
  if type(chosen) ~= "table" then return chosen and keys.name(row[2]) .. (row.again and " twice" or "") or row[2] end
  local names = {}
  for i in ipairs(chosen) do names[i] = keys.name(row[2], i) end
  return table.concat(names, " ")
end

local function showKeys()
  for i, row in ipairs(rows) do values[i].Text = name(row) end
end

function screen.onCreate(view)
  local template = parts.find(view, "Panel/Rows/Row")
  for i, row in ipairs(rows) do
    local part = parts.copy(template)
    parts.get(part, "Caption", Label).Text = row[1]
    values[i] = parts.get(part, "Value", Label)
  end
  showKeys()
  hud.inputChanged:Add(showKeys)
  template.GameObject:SetActive(false)
  parts.onClick(view, "Panel/Done", function() panels.close(view) end)
  EventSystem.Current:Select(parts.find(view, "Panel/Done").GameObject)
end

function screen.onDestroy()
  hud.inputChanged:Remove(showKeys)
end

return screen
