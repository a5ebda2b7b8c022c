-- The panel of the character editor. The keys are handled in game/mirror.lua.

local mirror = require "game.mirror"
local parts = require "ui.parts"
local wardrobe = require "game.wardrobe"

local Center = KX.Utility.CenterOnChild

local screen = {}
local view

-- The element of each appearance slot in the list of slots, in the order of wardrobe.slots.
local row = {}

-- The appearance slot whose colours are shown; nil while the selected one has no colours.
local colored

--- Returns the element that was clicked in a scrolling strip, or nil. The strip is given by its path in the panel.
local function findClicked(path)
  local content, pointer = parts.find(view, path .. "/Content"), parts.get(view, path, UIButton).eventData
  for i = 0, content.ChildCount - 1 do
    local child = content:GetChild(i)
    if child.GameObject.ActiveSelf and child:ContainsScreenPoint(pointer.Position) then return child end
  end
end

--- Fills the endless strip of swatches with the colours of an appearance slot, repeated until it is wider than the view.
local function showColors(slot)
  local strip, content, swatch = parts.get(view, "Choice/Colors", KX.Utility.UILoopHorizontalScroll), parts.find(view, "Choice/Colors/Content"), parts.find(view, "Choice/Colors/Swatch")
  for i = content.ChildCount - 1, 0, -1 do GameObject.DestroyNow(content:GetChild(i).GameObject) end
  local templates = {}
  for i, color in ipairs(slot.colors) do
    local template = parts.copy(swatch)
    template.GameObject.Name = tostring(i)
    parts.get(template, "Dab", Box).Color = color and parts.color(color:sub(1, 7)) or Color(1, 1, 1, 0.06)
    templates[i] = template.GameObject
  end
  strip.itemTemplates = templates
  for _ = 1, math.ceil(12 / #templates) do
    for _, template in ipairs(templates) do parts.copy(template.Transform, content).GameObject.Name = template.Name end
  end
  for _, template in ipairs(templates) do template:SetActive(false) end
  strip:Init()
end

--- Returns the swatch of a colour option that is nearest to the middle: the endless strip shows each colour several times.
local function findSwatch(choice)
  local content, middle, nearest, least = parts.find(view, "Choice/Colors/Content"), parts.find(view, "Choice/Colors/Ring").Position.X, nil, math.huge
  for i = 0, content.ChildCount - 1 do
    local child = content:GetChild(i)
    local way = math.abs(child.Position.X - middle)
    if child.GameObject.Name == tostring(choice) and way < least then nearest, least = child, way end
  end
  return nearest
end

--- Scrolls the strip of swatches to the current colour of the selected appearance slot, if it has colours.
local function showColor()
  if colored then parts.get(view, "Choice/Colors", Center):CenterOn(findSwatch(wardrobe.choice(mirror.wears, colored)), false) end
end

--- Calls a function in the next frame, when the layout is up to date.
local function runLaidOut(act)
  view:StartRoutine(function()
    coroutine.yield()
    act()
  end)
end

local function show()
  local slot = mirror.slot
  local choice = wardrobe.choice(mirror.wears, slot)
  local _, number = wardrobe.find(slot.name)
  parts.get(view, "Places", Center):CenterOn(row[number], false)
  parts.show(view, "Choice/Colors", slot.colors ~= nil)
  parts.show(view, "Choice/Number", slot.colors == nil)
  parts.write(view, "Choice/Number/Text", ("%d of %d"):format(choice, slot.count))
  local isNew = slot.colors and colored ~= slot
  colored = slot.colors and slot
  if not isNew then return showColor() end
  showColors(slot)
  runLaidOut(showColor)
end

--- Gives the selected appearance slot the colour of the swatch at which the strip has stopped.
local function onColor(swatch)
  local way = tonumber(swatch.Name) - wardrobe.choice(mirror.wears, mirror.slot)
  if way ~= 0 then mirror.choose(way) end
end

local function onSlot(item)
  local slot = wardrobe.slots[tonumber(item.Name)]
  if slot ~= mirror.slot then mirror.select(slot) end
end

function screen.onCreate(made)
  view, row, colored = made, {}, nil
  local first = parts.find(view, "Places/Content/Place")
  for i, slot in ipairs(wardrobe.slots) do
    row[i] = parts.copy(first)
    row[i].GameObject.Name = tostring(i)
    parts.get(row[i], "Content/Text", Label).Text = slot.title
  end

  local places, colors = parts.get(view, "Places", Center), parts.get(view, "Choice/Colors", Center)
  places.onCenterFinshed, colors.onCenterFinshed = onSlot, onColor
  parts.onClick(view, "Places", function() places:CenterOn(findClicked "Places", false) end)
  parts.onClick(view, "Choice/Colors", function() colors:CenterOn(findClicked "Choice/Colors", false) end)
  parts.onClick(view, "Choice/Before", function() mirror.choose(-1) end)
  parts.onClick(view, "Choice/Next", function() mirror.choose(1) end)
  parts.onClick(view, "Done", mirror.close)
  mirror.changed:Add(show)
  runLaidOut(show)
end

function screen.onEscape()
  return true
end

function screen.onDestroy()
  mirror.changed:Remove(show)
end

return screen
