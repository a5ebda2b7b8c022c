-- The buttons in the upper right corner that open panels.

local hud = require "ui.hud"
local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"

local corner = { onEscape = hud.onEscape }

-- The panel that each button opens, and its key in cfg/key_bindings.lua.
local ways = {
  { button = "Bag", panel = "bag_panel", key = "bag" },
  { button = "Book", panel = "book_panel", key = "book" },
  { button = "Menu", panel = "menu_panel" },
}

local view

--- Hides the keys during touch input.
local function showKeys(isByTouch)
  for _, way in ipairs(ways) do
    if way.key then parts.show(view, "Buttons/" .. way.button .. "/Key", not isByTouch) end
  end
end

local function listen()
  for _, way in ipairs(ways) do
    if way.key and keys.wasPressed(way.key) then panels.toggle(way.panel) end
  end
end

function corner.onCreate(made)
  view = made
  for _, way in ipairs(ways) do
    parts.onClick(view, "Buttons/" .. way.button, function() panels.open(way.panel) end)
    if way.key then parts.write(view, "Buttons/" .. way.button .. "/Key", keys.name(way.key)) end
  end
  showKeys(EventSystem.Current.IsByTouch)
  hud.touched:Add(showKeys)
  OnFrame:Add(listen)
end

function corner.onDestroy()
  OnFrame:Remove(listen)
  hud.touched:Remove(showKeys)
end

return corner
