-- The room where the player puts himself together. He turns before the mirror, follows the pointer with his eyes, and touches
-- the part of his face that he wants to change.

local actor = require "game.actor"
local keys = require "core.keys"
local panels = require "ui.panels"
local scenes = require "scene.scenes"
local session = require "game.session"
local wardrobe = require "game.wardrobe"

--- Where the eye is for the whole figure, and for the face, whose bone is so high in the taller build.
local whole = { place = Vector3(0, 1.2, 3.5), goal = Vector3(0, 0.86, 0) }
local near = { place = Vector3(0, 1.62, 0.78), goal = Vector3(0, 1.58, 0), head = 1.48 }

--- What one wants to change who touches this part of the face.
local meant = { brows = "brows", eyes = "eyeColor", nose = "nose", cheeks = "cheeks", mouth = "mask0GColor", chin = "chin" }

--- Which part glows for a place; others are too far from the face.
local shown = {
  eyeball = "1#eyes", eyeColor = "1#eyes", brows = "0#brows", nose = "2#nose", cheeks = "3#cheeks", chin = "5#chin",
  mask0RColor = "3#cheeks", mask0GColor = "4#mouth", mask0BColor = "3#cheeks", mask1RColor = "1#eyes", mask1GColor = "3#cheeks", mask1BColor = "0#brows",
}

-- No part at all.
local nowhere = "31#none"

-- So much of the way the eye goes in a second.
local haste = 5

-- How often people who stand about may stretch or look around, in seconds, and how likely they do. Before the mirror nobody does.
local often, likely = 5, 0.4

local mirror = {
  --- The place of wardrobe.places in which one chooses now.
  place = nil,

  --- What he wears, as a list.
  wears = nil,

  --- Another place, or another choice there.
  changed = Event(),
}

-- The scene that follows, and whether it can't wait until the player is done.
local home, isUrgent = "login", false

local body, eye, touch, pointer
local view, pressed = whole, nil

--- Goes before the mirror, and from there to another scene, or back.
function mirror.open(next)
  home, isUrgent = next or scenes.name, false
  if scenes.name == "world" then session.leaveWorld() end
  scenes.open "mirror"
end

--- Keeps what was chosen, and goes on.
function mirror.close()
  wardrobe.keep(mirror.wears)
  scenes.open(home)
end

--- Enters the valley with what was chosen so far. A player who came from the title keeps a place on the server that others wait for.
function mirror.hurry()
  if home ~= "login" then return end
  home, isUrgent = "world", true
  if scenes.isReady then mirror.close() end
end

--- Chooses among other things from now on.
function mirror.select(place)
  mirror.place = place
  local part = shown[place.name]
  view = (part or place.name == "head") and near or whole
  touch:SelectPart(part or nowhere)
  mirror.changed:Run()
end

--- Puts on the next choice, or with -1 that before.
function mirror.choose(way)
  mirror.wears = wardrobe.step(mirror.wears, mirror.place, way)
  wardrobe.dress(body, mirror.wears)
  -- The glow would lie over what he has chosen.
  touch:SelectPart(nowhere)
  mirror.changed:Run()
end

local function readKeys()
  if keys.heard "Escape" or keys.wasPressed "speak" then return mirror.close() end
  local places = wardrobe.places
  local row = keys.step("Down", "Up")
  if row then
    local _, number = wardrobe.find(mirror.place.name)
    mirror.select(places[(number - 1 + row) % #places + 1])
  end
  local way = keys.step("Right", "Left")
  if way then mirror.choose(way) end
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
  if part then mirror.select(wardrobe.find(meant[part:match "#(.+)"])) end
end

local function update(seconds)
  readKeys()
  if not body then return end
  readPointer()
  local head = body.entity:GetBone "Bip001 Head"
  local lift = Vector3(0, head and view.head and head.Position.Y - view.head or 0, 0)
  local step = 1 - math.exp(-haste * seconds)
  eye.Position = Vector3.Lerp(eye.Position, view.place + lift, step)
  eye:LookAt(Vector3.Lerp(eye.Position + eye.Forward * 3, view.goal + lift, step))
  if not head then return end
  touch.Transform:SetPositionAndRotation(head.Position, head.Rotation)
  local mouse = Mouse.Position
  pointer.Position = eye:GetComponent(Camera):ScreenToWorldPoint(Vector3(mouse.X, mouse.Y, Vector3.Distance(eye.Position, head.Position) * 0.2))
end

--- Brings him, before anybody looks.
local function bring()
  mirror.wears = wardrobe.own()
  body = { id = 0, position = { 0, 0, 0, 0 }, ignoreMapHeight = true }
  wardrobe.dress(body, mirror.wears)
  body = actor.create("Player", body)
end

local function prepare()
  eye = GameObject.FindWithTag("MainCamera").Transform
  touch = GameObject.Find("Touch"):GetComponent(KX.Game.FacialTouch)
  pointer = GameObject("Pointer").Transform
  local show = GameObject.Find("Show"):GetComponent(KX.Game.DisplayController)
  show:AddAvatarTransform { index = 1, transform = body.entity.positionAgent }
  show:SetAvatarIndex(1)
  local figure = body.entity.modelView
  figure:BindFacialTouch(touch)
  figure:GetLookAtView():SetLookAtTarget(pointer, 100, 10)
  figure:GetLookAtView().inCameraCloseShot = true
  body.entity:SetSpecialIdle(often, 0)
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
  for event, act in pairs { opened = bring, covered = prepare, ready = enter } do
    scenes[event]:Add(function()
      if scenes.name == "mirror" then act() end
    end)
  end
  scenes.leaving:Add(function()
    OnFrame:Remove(update)
    if body and body.entity then body.entity:SetSpecialIdle(often, likely) end
    body = nil
  end)
end

return mirror
