-- The appearance of players: face, clothes and weapon. Servers and settings store it as a list of numbers: the slot times 100, plus the
-- option chosen for it.

local actor = require "game.actor"

local prefs = KX.Utility.PrefsUtil
local key = "VELMORA_WEARS"

-- ---- Options ----

--- Returns the attachment points of a weapon: in the right hand when drawn; otherwise at the given point on the back, or at the saddle
--- while riding.
local function carried(back)
  return { attachHp = "HP_right_hand", hangHp = back, attachMountHp = "HP_right_hand", hangMountHp = "HP_hang_saddle" }
end

-- The attachment points of a weapon: with the first clothes, which have a cloak, and with all others.
local overCloak, overShirt = carried "HP_hang_back", carried "HP_hang_shirt"

local eyes = { "#4A3526", "#3F6E8C", "#5C7F46", "#8A8F94", "#A8702E" }
local blush = { false, "#D9705A70", "#B8455A90", "#E8A06A80" }
local lips = { false, "#A8433E90", "#7A2E40A0", "#C97A6A90" }
local freckles = { false, "#6B3F2AB0" }
local paint = { false, "#2F5F8CC8", "#B8402EC8", "#E8DCC4D0", "#2E2A2CD0" }

--- The slots of an appearance, such as hair or boots: "number" identifies a slot in stored lists, "count" is the number of its options, and
-- "first" the stored number of its first option, by default 1.
local slots = {
  { name = "physique", title = "Build", number = 1, first = 11, count = 2 },
  { name = "head", title = "Hair", number = 10, count = 7 },
  { name = "body", title = "Clothes", number = 11, count = 3 },
  { name = "arm", title = "Sleeves", number = 12, count = 3 },
  { name = "leg", title = "Trousers", number = 13, count = 3 },
  { name = "foot", title = "Boots", number = 14, count = 3 },
  { name = "eyeball", title = "Eyes", number = 15, count = 2 },
  { name = "eyeColor", title = "Eye colour", number = 20, colors = eyes },
  { name = "mask0RColor", title = "Cheeks", number = 21, colors = blush },
  { name = "mask0GColor", title = "Lips", number = 22, colors = lips },
  { name = "mask0BColor", title = "Freckles", number = 23, colors = freckles },
  { name = "mask1RColor", title = "Eye paint", number = 24, colors = paint },
  { name = "mask1GColor", title = "Cheek paint", number = 25, colors = paint },
  { name = "mask1BColor", title = "Forehead mark", number = 26, colors = paint },
  { name = "brows", title = "Brows", number = 31, shape = true },
  { name = "nose", title = "Nose", number = 32, shape = true },
  { name = "cheeks", title = "Face", number = 33, shape = true },
  { name = "chin", title = "Chin", number = 34, shape = true },
  { name = "weapon", title = "Weapon", number = 4, count = 3, titles = { "sword", "axe", "staff" } },
}

-- The number of options for each shape of the face, such as the nose, from one extreme to the other.
local steps = 5

local byNumber = {}
for _, slot in ipairs(slots) do
  slot.count = slot.count or slot.colors and #slot.colors or steps
  slot.first = slot.first or 1
  byNumber[slot.number] = slot
end

local wardrobe = {
  --- The slots of an appearance, in the order of the character editor.
  slots = slots,
}

--- Returns the slot of an appearance with a name, such as "weapon", and its index; nil if there is none.
function wardrobe.find(name)
  for i, slot in ipairs(slots) do
    if slot.name == name then return slot, i end
  end
end

-- ---- Stored lists ----

--- Converts a stored appearance into a table of option numbers by slot name: the stored ones, which begin with "first". Missing slots
--- get their first option, face shapes the middle one.
local function read(wears)
  local options = {}
  for _, slot in ipairs(slots) do options[slot.name] = slot.shape and (steps + 1) // 2 or slot.first end
  for _, number in ipairs(wears) do
    local slot, choice = byNumber[number // 100], number % 100
    if slot and choice >= slot.first and choice < slot.first + slot.count then options[slot.name] = choice end
  end
  return options
end

local function write(options)
  local wears = {}
  for _, slot in ipairs(slots) do wears[#wears + 1] = slot.number * 100 + options[slot.name] end
  return wears
end

--- Returns the option that a stored appearance has for a slot, counted from 1.
function wardrobe.choice(wears, slot)
  return read(wears)[slot.name] - slot.first + 1
end

--- Returns a copy of a stored appearance with another option in one slot. The first option follows the last one.
--- @param step how many options to go on; negative to go back
function wardrobe.step(wears, slot, step)
  local options = read(wears)
  options[slot.name] = slot.first + (options[slot.name] - slot.first + step) % slot.count
  return write(options)
end

-- ---- Models ----

local function color(text)
  local parts = {}
  for part in text:gmatch "%x%x" do parts[#parts + 1] = tonumber(part, 16) / 255 end
  return Color(parts[1], parts[2], parts[3], parts[4] or 1)
end

local function face(options)
  local info = { mask0 = "character/faces/freckles.texture", mask1 = "character/faces/paint.texture", morphs = {} }
  for _, slot in ipairs(slots) do
    local choice = options[slot.name]
    if slot.shape then
      info.morphs[slot.name] = (choice - 1) / (steps - 1) * 200 - 100
    elseif slot.colors and slot.colors[choice] then
      info[slot.name] = color(slot.colors[choice])
    end
  end
  return info
end

--- Applies an appearance to an entity, also if it has already spawned.
function wardrobe.dress(body, wears)
  local options = read(wears)
  body.wears = wears
  body.modelInfo = {
    physique = 100 + options.physique, head = options.head, body = options.body, arm = options.arm, leg = options.leg, foot = options.foot, eyeball = options.eyeball,
    enableShadow = false,
  }
  body.weaponsInfo = { { modelId = 400 + options.weapon, primary = true, hangData = options.body == 1 and overCloak or overShirt } }
  body.face = face(options)
  if not body.entity then return end
  body.entity:ChangeModel(body)
  body.entity:SetFacialInfo(body.face)
end

--- Returns the player's own appearance as a list, with the default for each slot that he hasn't changed.
function wardrobe.own()
  local wears = {}
  for number in prefs.GetString(key, ""):gmatch "%d+" do wears[#wears + 1] = math.tointeger(number) end
  return write(read(wears))
end

--- Whether the player has ever saved an appearance.
function wardrobe.isChosen()
  return prefs.GetString(key, "") ~= ""
end

function wardrobe.keep(wears)
  prefs.SetString(key, table.concat(wears, " "))
end

actor.spawned:Add(function(body)
  if body.face then body.entity:SetFacialInfo(body.face) end
end)

return wardrobe
