-- Name plates above entities, with a health bar for damaged ones, and speech bubbles.

local actor = require "game.actor"
local fight = require "game.fight"
local hud = require "ui.hud"
local parts = require "ui.parts"
local rich = require "ui.rich"
local target = require "game.target"

local manager = KX.AppFacade.uiManager

-- The name plate of players: prefab, class, and the distance up to which it is visible, in metres.
local player = { path = "GUI/prefabs/player_plate.prefab", class = KX.Manager.AvatarTopLogo, sight = 60 }

-- The name plate of NPCs: prefab, class, and the distance up to which it is visible, in metres.
local npc = { path = "GUI/prefabs/folk_plate.prefab", class = KX.Manager.NpcTopLogo, sight = 30 }

-- The name plate of creatures: prefab, class, and the distance up to which it is visible, in metres.
local creature = { path = "GUI/prefabs/creature_plate.prefab", class = KX.Manager.MonsterTopLogo, sight = 22 }

-- The distance between an entity's head and its name, in metres.
local nameOffset = 0.35

-- Seconds between two updates of the name plates' height, which changes when an entity rides or lies down.
local interval = 0.5

-- The duration of a speech bubble, in seconds per letter.
local secondsPerLetter = 0.06

-- The minimum duration of a speech bubble, in seconds.
local minSpeechSeconds = 2

-- The maximum width of a speech bubble's text, in pixels of the interface.
local maxSpeechWidth = 280

-- The height of a speech bubble above the name, in pixels of the interface.
local speechOffset = 34

-- The minimum distance between a speech bubble and the sides of the screen, in pixels of the interface.
local margin = 16

-- The minimum distance between a speech bubble and the top of the screen, in pixels of the interface.
local topMargin = 84

-- The minimum distance between a speech bubble and the headlines above it, in pixels of the interface.
local headlineGap = 8

local name_plates = {}

-- The name plates by the tables of their entities.
local known = {}
local measuredAt = 0

-- When the speech bubble of each speaking entity ends.
local speechUntil = {}

local function showHealth(body)
  local plate = known[body]
  if not plate then return end
  local bar = parts.find(plate, "More/Health")
  local isHurt = body.health ~= nil and body.health < body.mostHealth and not body.isDown
  bar.GameObject:SetActive(isHurt)
  if isHurt then bar:GetComponent(Slider).Value = body.health / body.mostHealth end
end

--- Makes the name of an entity visible through walls if it is the target or a defeated player, otherwise not.
local function showThrough(body)
  local plate = known[body]
  if not plate then return end
  local isSought = body == target.body or body.isDown and not body.kind
  plate:GetComponent(Label).Material = isSought and KX.Manager.TopLogo.toplogoZTestOffMaterial or nil
end

-- The target whose name was last made visible through walls.
local sought

local function seek(body)
  local before = sought
  sought = body
  if before then showThrough(before) end
  if body then showThrough(body) end
end

local function showState(body)
  showHealth(body)
  showThrough(body)
end

local function measure(body, plate)
  plate.offset = Vector3(0, body.entity:GetHitHeight(true) + nameOffset, 0)
end

local function add(body)
  if not body.name or body.isMainPlayer then return end
  local kind = body.kind and creature or body.id < 0 and npc or player
  local object = manager:Instantiate(kind.path, false, true)
  object.Transform:SetParent(manager.ui3DRoot.Transform, false)
  local plate = object:GetComponent(kind.class)
  plate.visibleInFar, plate.visibleFar = false, kind.sight
  object:GetComponent(Label).Text = body.name
  local title = object.Transform:Find "More/Title"
  title.GameObject:SetActive(body.title ~= nil)
  title:GetComponent(Label).Text = body.title or ""
  plate:Init(body.entity, false)
  known[body] = plate
  measure(body, plate)
  showState(body)
end

--- Returns the name plate of an entity, or nil if it has none.
function name_plates.find(body)
  return known[body]
end

local function hideSpeech(body)
  speechUntil[body] = nil
  if known[body] then parts.show(known[body], "More/Speech", false) end
end

local function remove(body)
  local plate = known[body]
  if plate and alive(plate) then
    -- The plate may return to a pool, from which another entity gets it.
    hideSpeech(body)
    manager:Destroy(plate.GameObject)
  end
  known[body], speechUntil[body] = nil, nil
end

local function showSpeech(body, text)
  local plate = known[body]
  if not plate then return end
  -- Only one NPC speaks at a time, since they stand close together.
  for other in pairs(speechUntil) do
    if body.id < 0 and other.id < 0 then hideSpeech(other) end
  end
  local speech = parts.find(plate, "More/Speech")
  local words = parts.get(speech, "Text", KX.Utility.RichText)
  rich.prepare(words)
  -- Escapes text by players: tags are only allowed in texts of the game itself.
  words.Text = body.id < 0 and text or rich.read(text)
  -- Speech bubbles are also visible through roofs and branches.
  words.Material, speech:GetComponent(Box).Material = KX.Manager.TopLogo.toplogoZTestOffMaterial, KX.Manager.TopLogo.toplogoZTestOffMaterial
  words:GetComponent(LayoutElement).PreferredWidth = math.min(maxSpeechWidth, words.preferredWidth + 1)
  speech.GameObject:SetActive(false)
  speech.GameObject:SetActive(true)
  speechUntil[body] = Time.RealTime + math.max(minSpeechSeconds, #text * secondsPerLetter)
end

--- Returns the highest position for the top of a speech bubble, measured from the centre of the screen.
--- @param canvas the transform of the interface's canvas, which covers the screen
local function ceiling(canvas)
  local highest = canvas.Rect.Height / 2 - topMargin
  for _, text in pairs(hud.headlines) do
    if alive(text) and text.GameObject.ActiveInHierarchy then highest = math.min(highest, text:RectIn(canvas).Y - headlineGap) end
  end
  return highest
end

--- Keeps a speech bubble from leaving the screen at the top and at the sides.
local function keepInSight(plate)
  local eye, pixel = KX.Manager.TopLogo.worldCamera.Transform, plate.Transform.WorldScale.X
  local offset = plate.Transform.Position - eye.Position
  if pixel <= 0 or Vector3.Dot(offset, eye.Forward) <= 0 then return end
  local canvas = manager.uiRootCanvas.Transform
  local screen, speech = canvas.Rect, parts.find(plate, "More/Speech")
  local x, y, box = Vector3.Dot(offset, eye.Right) / pixel, Vector3.Dot(offset, eye.Up) / pixel, speech.Rect
  local aside = (screen.Width - box.Width) / 2 - margin
  speech.AnchoredPosition = Vector2(math.max(-aside, math.min(aside, x)) - x, math.min(speechOffset, ceiling(canvas) - box.Height - y))
end

local function update()
  for body, ends in pairs(speechUntil) do
    if not known[body] or Time.RealTime > ends then hideSpeech(body) else keepInSight(known[body]) end
  end
  if Time.RealTime < measuredAt + interval then return end
  measuredAt = Time.RealTime
  for body, plate in pairs(known) do measure(body, plate) end
end

function name_plates.start()
  sought = target.body
  for _, body in pairs(actor.all) do add(body) end
  actor.spawned:Add(add)
  actor.despawning:Add(remove)
  actor.spoke:Add(showSpeech)
  fight.damaged:Add(showHealth)
  fight.defeated:Add(showState)
  fight.revived:Add(showState)
  target.changed:Add(seek)
  OnFrame:Add(update)
end

function name_plates.stop()
  OnFrame:Remove(update)
  actor.spawned:Remove(add)
  actor.despawning:Remove(remove)
  actor.spoke:Remove(showSpeech)
  fight.damaged:Remove(showHealth)
  fight.defeated:Remove(showState)
  fight.revived:Remove(showState)
  target.changed:Remove(seek)
  for body in pairs(known) do remove(body) end
end

return name_plates
