-- What people look like, from their hair to the horse. Servers and stored settings keep it as a list of numbers: hundreds for
-- the place, the rest for what is chosen there.

local actor = require "game.actor"

local prefs = KX.Utility.PrefsUtil
local key = "VELMORA_WEARS"

-- ---- What there is ----

--- Comes from the back into the right hand. While one rides, it hangs at the saddle.
local function carried(back)
  return { attachHp = "HP_right_hand", hangHp = back, attachMountHp = "HP_right_hand", hangMountHp = "HP_hang_saddle" }
end

-- Only the traveller's clothes have a cloak.
local overCloak, overShirt = carried "HP_hang_back", carried "HP_hang_shirt"

local eyes = { "#4A3526", "#3F6E8C", "#5C7F46", "#8A8F94", "#A8702E" }
local blush = { false, "#D9705A70", "#B8455A90", "#E8A06A80" }
local lips = { false, "#A8433E90", "#7A2E40A0", "#C97A6A90" }
local freckles = { false, "#6B3F2AB0" }
local paint = { false, "#2F5F8CC8", "#B8402EC8", "#E8DCC4D0", "#2E2A2CD0" }

--- Each place with its hundred, its title, and how many choices it has. The first ones are models of people's parts, then
--- come colours of the face, its shapes, and what is carried.
local places = {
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

-- Shapes go from one end over the middle to the other, in so many choices.
local steps = 5

local byNumber = {}
for _, place in ipairs(places) do
  place.count = place.count or place.colors and #place.colors or steps
  place.first = place.first or 1
  byNumber[place.number] = place
end

local wardrobe = {
  --- The places in which one chooses, in the order of a mirror.
  places = places,
}

--- The place with a name, such as "weapon", and which one it is.
function wardrobe.find(name)
  for i, place in ipairs(places) do
    if place.name == name then return place, i end
  end
end

-- ---- Reading and writing ----

--- The choices of somebody by the names of the places. What his list leaves out is the first one, and the middle of a shape.
local function read(wears)
  local look = {}
  for _, place in ipairs(places) do look[place.name] = place.shape and (steps + 1) // 2 or place.first end
  for _, number in ipairs(wears) do
    local place, choice = byNumber[number // 100], number % 100
    if place and choice >= place.first and choice < place.first + place.count then look[place.name] = choice end
  end
  return look
end

local function write(look)
  local wears = {}
  for _, place in ipairs(places) do wears[#wears + 1] = place.number * 100 + look[place.name] end
  return wears
end

--- Which of its choices a list has in one place, counted from 1.
function wardrobe.choice(wears, place)
  return read(wears)[place.name] - place.first + 1
end

--- Gives the list with another choice in one place: the next one, or that before with -1.
function wardrobe.step(wears, place, way)
  local look = read(wears)
  look[place.name] = place.first + (look[place.name] - place.first + way) % place.count
  return write(look)
end

-- ---- Wearing ----

local function color(text)
  local parts = {}
  for part in text:gmatch "%x%x" do parts[#parts + 1] = tonumber(part, 16) / 255 end
  return Color(parts[1], parts[2], parts[3], parts[4] or 1)
end

local function face(look)
  local info = { mask0 = "character/faces/freckles.texture", mask1 = "character/faces/paint.texture", morphs = {} }
  for _, place in ipairs(places) do
    local choice = look[place.name]
    if place.shape then
      info.morphs[place.name] = (choice - 1) / (steps - 1) * 200 - 100
    elseif place.colors and place.colors[choice] then
      info[place.name] = color(place.colors[choice])
    end
  end
  return info
end

--- Lets somebody wear what a list says. Whoever is there already changes at once.
function wardrobe.dress(body, wears)
  local look = read(wears)
  body.wears = wears
  body.modelInfo = {
    physique = 100 + look.physique, head = look.head, body = look.body, arm = look.arm, leg = look.leg, foot = look.foot, eyeball = look.eyeball,
    enableShadow = false,
  }
  body.weaponsInfo = { { modelId = 400 + look.weapon, primary = true, hangData = look.body == 1 and overCloak or overShirt } }
  body.face = face(look)
  if not body.entity then return end
  body.entity:ChangeModel(body)
  body.entity:SetFacialInfo(body.face)
end

--- What the player has chosen for himself.
function wardrobe.own()
  local wears = {}
  for number in prefs.GetString(key, ""):gmatch "%d+" do wears[#wears + 1] = math.tointeger(number) end
  return write(read(wears))
end

--- Whether he has ever chosen anything.
function wardrobe.isChosen()
  return prefs.GetString(key, "") ~= ""
end

function wardrobe.keep(wears)
  prefs.SetString(key, table.concat(wears, " "))
end

actor.came:Add(function(body)
  if body.face then body.entity:SetFacialInfo(body.face) end
end)

return wardrobe
