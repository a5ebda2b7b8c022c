-- The character editor in front of a mirror. The player can turn the character, whose eyes follow the pointer, and select a part of the
-- face by clicking it.

local actor = require "game.actor"
local keys = require "core.keys"
local objects = require "core.objects"
local panels = require "ui.panels"
local scenes = require "scene.scenes"
local wardrobe = require "game.wardrobe"

--- The position and target of the camera for a view of the character's whole figure.
local fullView = { place = Vector3(0, 1.2, 3.5), goal = Vector3(0, 0.86, 0) }

--- The camera's position and the point that it looks at, for a view of the face. Both are for a character whose head bone is at the height
--- "head", and are shifted for others.
local faceView = { place = Vector3(0, 1.62, 0.78), goal = Vector3(0, 1.58, 0), head = 1.48 }

--- The slot of the character editor to select after a click on a part of the face, by the name of that part.
local slotOfPart = {
  brows = "brows", eyes = "eyeColor", nose = "nose", cheeks = "cheeks", mouth = "mask0GColor", chin = "chin",
  forehead = "mask1BColor",
}

--- The part of the face to highlight, by the name of the slot that is selected in the character editor; nil for slots without one.
local partOfSlot = {
  eyeball = "1#eyes", eyeColor = "1#eyes", brows = "0#brows", nose = "2#nose", cheeks = "3#cheeks", chin = "5#chin",
  mask0RColor = "3#cheeks", mask0GColor = "4#mouth", mask0BColor = "3#cheeks", mask1RColor = "1#eyes", mask1GColor = "3#cheeks", mask1BColor = "6#forehead",
}

-- A part of the face that doesn't exist. Selecting it removes the highlight.
local noPart = "31#none"

-- The rate per second at which the camera of the character editor approaches its new position.
local cameraSpeed = 5

-- Entities sometimes play a special idle animation: the seconds between two chances, and the probability of each. Not in the character
-- editor.
local idleInterval, idleProbability = 5, 0.4

local mirror = {
  --- The slot that is selected in the character editor, an entry of wardrobe.slots.
  slot = nil,

  --- The character's current look, as a stored list of game/wardrobe.lua.
  wears = nil,

  --- Raised when another slot is selected or the character's look has changed.
  changed = Event(),
}

-- The scene that follows the character editor, and whether the editor closes as soon as its own scene is loaded.
local home, isUrgent = "login", false

local body, eye, touch, pointer
local view, pressed = fullView, nil

--- Opens the character editor. "next" is the scene that opens when it closes, by default the one from which it was opened.
function mirror.open(next)
  home, isUrgent = next or scenes.name, false
  scenes.open "mirror"
end

--- Saves the character's look, and opens the scene that follows the character editor.
function mirror.close()
  wardrobe.keep(mirror.wears)
  scenes.open(home)
end

--- Closes the character editor and enters the valley, if the editor would otherwise return to the title. Called after a login: the player now
--- occupies a place on the server that others wait for.
function mirror.hurry()
  if home ~= "login" then return end
  home, isUrgent = "world", true
  if scenes.isReady then mirror.close() end
end

--- Selects a slot of the character editor, such as the hair or the weapon, and shows the face or the whole figure.
function mirror.select(slot)
  mirror.slot = slot
  local part = partOfSlot[slot.name]
  view = (part or slot.name == "head") and faceView or fullView
  touch:SelectPart(part or noPart)
  mirror.changed:Run()
end

--- Applies the next option of the selected slot to the character, or with -1 the previous one.
function mirror.choose(step)
  mirror.wears = wardrobe.step(mirror.wears, mirror.slot, step)
  wardrobe.dress(body, mirror.wears)
  -- The highlight would cover the new look.
  touch:SelectPart(noPart)
  mirror.changed:Run()
end

local function readKeys()
  if keys.wasKeyPressed "Escape" or keys.wasPressed "speak" then return mirror.close() end
  local slots = wardrobe.slots
  local row = keys.step("Down", "Up")
  if row then
    local _, number = wardrobe.find(mirror.slot.name)
    mirror.select(slots[(number - 1 + row) % #slots + 1])
  end
  local step = keys.step("Right", "Left")
  if step then mirror.choose(step) end
end

local function readPointer()
  if Mouse.WasPressed(MouseButton.Left) and not EventSystem.Current:IsOverElement() then pressed = Mouse.Position end
  if not pressed then return end
  if Mouse.IsHeld(MouseButton.Left) then
    KX.FrameworkFacade.inputManager:InGameAvaterDrag(Mouse.Delta.X, Mouse.Delta.Y)
    return
  end
  local part = Vector2.Distance(pressed, Mouse.Position) < 8 and touch:RayCast(pressed.X, pressed.Y)
  pressed = nil
  if part then mirror.select(wardrobe.find(slotOfPart[part:match "#(.+)"])) end
end

local function update(seconds)
  readKeys()
  if not body then return end
  readPointer()
  local head = body.entity:GetBone "Bip001 Head"
  local lift = Vector3(0, head and view.head and head.Position.Y - view.head or 0, 0)
  local step = 1 - math.exp(-cameraSpeed * seconds)
  eye.Position = Vector3.Lerp(eye.Position, view.place + lift, step)
  eye:LookAt(Vector3.Lerp(eye.Position + eye.Forward * 3, view.goal + lift, step))
  if not head then return end
  touch.Transform:SetPositionAndRotation(head.Position, head.Rotation)
  local mouse = Mouse.Position
  pointer.Position = eye:GetComponent(Camera):ScreenToWorldPoint(Vector3(mouse.X, mouse.Y, Vector3.Distance(eye.Position, head.Position) * 0.2))
end

--- Spawns the character for the editor while the screen is still covered.
local function spawnCharacter()
  mirror.wears = wardrobe.own()
  body = { id = 0, position = { 0, 0, 0, 0 }, ignoreMapHeight = true }
  wardrobe.dress(body, mirror.wears)
  body = actor.create("Player", body)
end

local function prepare()
  eye = GameObject.FindWithTag("MainCamera").Transform
  touch = objects.find("Touch"):GetComponent(KX.Game.FacialTouch)
  pointer = GameObject("Pointer").Transform
  local show = objects.find("Show"):GetComponent(KX.Game.DisplayController)
  show:AddAvatarTransform { index = 1, transform = body.entity.positionAgent }
  show:SetAvatarIndex(1)
  local figure = body.entity.modelView
  figure:BindFacialTouch(touch)
  figure:GetLookAtView():SetLookAtTarget(pointer, 100, 10)
  figure:GetLookAtView().inCameraCloseShot = true
  body.entity:SetSpecialIdle(idleInterval, 0)
end

local function enter()
  if isUrgent then return mirror.close() end
  mirror.select(wardrobe.find "head")
  touch:ShowAllParts()
  OnFrame:Add(update)
end

local function onKey()
  if keys.wasPressed "mirror" and scenes.name == "world" and scenes.isReady and not panels.isAnyOpen() then mirror.open() end
end

function mirror.start()
  OnFrame:Add(onKey)
  for event, act in pairs { opened = spawnCharacter, covered = prepare, ready = enter } do
    scenes[event]:Add(function()
      if scenes.name == "mirror" then act() end
    end)
  end
  scenes.leaving:Add(function()
    OnFrame:Remove(update)
    body = nil
  end)
  -- The setting is shared by all entities, and can only be changed through one that still exists.
  actor.despawning:Add(function(despawned)
    if despawned == body then body.entity:SetSpecialIdle(idleInterval, idleProbability) end
  end)
end

return mirror
