-- A combination lock with a drum for each digit.

local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"

local screen = { onEscape = panels.onEscape }
local view
local drums = {}

-- The digits that open the combination lock, and the callback for when it is opened.
local number, onOpen

-- The index of the lock's drum that keyboard input turns.
local held

--- Opens the panel for a combination, such as { 4, 0, 7 }. The action runs when the player has opened the lock with it.
function screen.ask(digits, action)
  number, onOpen = digits, action
  panels.open "lock_panel"
end

local function open()
  for i, drum in ipairs(drums) do
    if drum:GetCurrentValue() ~= number[i] then return ThemeSounds.Play(SoundRole.Refused) end
  end
  panels.close(view)
  onOpen()
end

local function hold(drum)
  held = drum
  for i, other in ipairs(drums) do other:GetComponent(Skin).Role = i == drum and SkinRole.Ring or SkinRole.Field end
end

local function readKeys()
  if not panels.isOnTop(view) then return end
  local next = keys.step("Right", "Left")
  if next then hold(math.max(1, math.min(#drums, held + next))) end
  for digit = 0, 9 do
    if keys.wasKeyPressed("Digit" .. digit) or keys.wasKeyPressed("Pad" .. digit) then
      drums[held]:Turn(digit - drums[held]:GetCurrentValue())
      hold(math.min(#drums, held + 1))
    end
  end
  local step = keys.step("Down", "Up")
  if step then drums[held]:Turn(step) end
  if keys.wasPressed "speak" then open() end
end

function screen.onCreate(made)
  view, drums = made, {}
  for i = 1, #number do
    drums[i] = parts.get(view, "Panel/Drums/Drum" .. i, KX.Utility.UIScrollSelect)
    drums[i]:SetRange(0, 9, 0, 1)
  end
  hold(1)
  parts.onClick(view, "Panel/Open", open)
  OnFrame:Add(readKeys)
end

function screen.onDestroy()
  OnFrame:Remove(readKeys)
end

return screen
