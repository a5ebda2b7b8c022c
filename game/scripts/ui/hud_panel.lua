-- Movement and camera input on the screen: the virtual stick and the touch pad, with name plates, damage numbers and markers above the
-- world.

local fight = require "game.fight"
local hero = require "game.hero"
local hud = require "ui.hud"
local keys = require "core.keys"
local loot = require "game.loot"
local revive_markers = require "ui.revive_markers"
local damage_numbers = require "ui.damage_numbers"
local interactions = require "game.interactions"
local panels = require "ui.panels"
local parts = require "ui.parts"
local name_plates = require "ui.name_plates"
local scenes = require "scene.scenes"
local movement_input = require "game.movement_input"
local swarm_plates = require "ui.swarm_plates"

local hands = { onEscape = hud.onEscape }
local view

-- Whether the player has walked far enough to end the hint about walking, and the position where he started.
local hasWalked, start = false, nil

-- Whether the virtual stick is shown for touch input.
local isByTouch = false

-- The keyboard layout that the labels of the keys are for: a value of Keyboard.LayoutVersion.
local layout

-- The hint about walking, for the input device in use.
local walkingHint

local function tellHowToWalk()
  walkingHint = isByTouch and "Run with the stick or a tap on the ground, look around with another finger"
    or "Run with " .. keys.movement() .. ", the arrow keys or a click on the ground, drag with the mouse to look around"
  hud.notify(walkingHint)
end

local function learnWalking()
  start = start or hero.place()
  if Vector3.Distance(hero.place(), start) < 2 then return end
  hasWalked = true
  hud.notify(nil)
end

local function update()
  if isByTouch ~= EventSystem.Current.IsByTouch or layout ~= Keyboard.LayoutVersion then
    isByTouch, layout = EventSystem.Current.IsByTouch, Keyboard.LayoutVersion
    parts.show(view, "JoyStick/HotArea", isByTouch)
    parts.show(view, "JoyStick/Rest", isByTouch)
    parts.show(view, "Jump/Key", not isByTouch)
    parts.write(view, "Jump/Key", keys.name "jump")
    hud.inputChanged:Run(isByTouch)
    if not hasWalked and hud.notification == walkingHint then tellHowToWalk() end
  end
  if isByTouch then parts.find(view, "JoyStick").AnchoredPosition = Vector2(0, hud.liftAboveSlots(view)) end
  if not hasWalked and hero.body then learnWalking() end
  movement_input.isOn = not panels.isAnyOpen()
  if not movement_input.isOn then return end
  if keys.wasPressed "jump" then hero.jump() end
  if keys.wasPressed "hand" then interactions.perform() end
end

local function onFall(entity)
  if entity == hero.body then
    hud.notify(scenes.name == "vaults" and "You have fallen" or "You have fallen. Somebody may help you up")
  elseif not entity.kind then
    hud.notify(entity.name .. " has fallen", 6)
  end
end

local function onRise(entity)
  if entity == hero.body then hud.notify(nil) end
end

local function onFound(thing, count)
  ThemeSounds.Play(SoundRole.Taken)
  hud.notify(("You have found %s%s"):format(thing.title, count > 1 and " × " .. count or ""), 4)
end

function hands.onCreate(made)
  view, isByTouch, layout = made, false, Keyboard.LayoutVersion
  movement_input.connect(parts.get(view, "JoyStick", Velmora.Panel.JoyStick), parts.get(view, "TouchPan", Velmora.Panel.TouchPan))
  parts.onClick(view, "Jump", hero.jump)
  parts.write(view, "Jump/Key", keys.name "jump")
  name_plates.start()
  swarm_plates.start()
  damage_numbers.start(view)
  revive_markers.start(view)
  fight.defeated:Add(onFall)
  fight.revived:Add(onRise)
  loot.pickedUp:Add(onFound)
  OnFrame:Add(update)
  start = nil
  if not hasWalked then tellHowToWalk() end
  -- A button of the title screen may still be selected, and would react to Return.
  EventSystem.Current:Select(nil)
end

function hands.onDestroy()
  OnFrame:Remove(update)
  fight.defeated:Remove(onFall)
  fight.revived:Remove(onRise)
  loot.pickedUp:Remove(onFound)
  revive_markers.stop()
  damage_numbers.stop()
  name_plates.stop()
  swarm_plates.stop()
end

return hands
