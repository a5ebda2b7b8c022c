-- The buttons in the upper right corner that open panels.

local hud = require "ui.hud"
local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"

local corner = { onEscape = hud.onEscape }

-- The buttons in the corner of the screen: the panel that each one opens, and the action in cfg/key_bindings.lua that does the same, if any.
local entries = {
  { button = "Bag", panel = "bag_panel", key = "bag" },
  { button = "Book", panel = "book_panel", key = "book" },
  { button = "Menu", panel = "menu_panel" },
}

local view

--- Shows on the buttons the keys that have the same effect, except during touch input.
local function showKeys(isByTouch)
  for _, entry in ipairs(entries) do
    if entry.key then
      parts.show(view, "Buttons/" .. entry.button .. "/Key", not isByTouch)
      parts.write(view, "Buttons/" .. entry.button .. "/Key", keys.name(entry.key))
    end
  end
end

local function readKeys()
  for _, entry in ipairs(entries) do
    if entry.key and keys.wasPressed(entry.key) then panels.toggle(entry.panel) end
  end
end

function corner.onCreate(made)
  view = made
  for _, entry in ipairs(entries) do
    parts.onClick(view, "Buttons/" .. entry.button, function() panels.open(entry.panel) end)
  end
  showKeys(EventSystem.Current.IsByTouch)
  hud.inputChanged:Add(showKeys)
  OnFrame:Add(readKeys)
end

function corner.onDestroy()
  OnFrame:Remove(readKeys)
  hud.inputChanged:Remove(showKeys)
end

return corner
