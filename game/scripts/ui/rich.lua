-- Texts with colours, pictures and links, for labels of the kind RichText. What players write can't do anything but be read.

local emoji = require "cfg.emoji"
local numbers = require "game.numbers"
local worth = require "cfg.worth"

local manager = KX.AppFacade.uiManager

-- Moving pictures go by numbers: the emoji's own, times this, and its moment.
local step = 10

-- How large emoji are among words, in pixels of the interface.
local small = 22

-- Whoever says nothing but a few of them wants them to be seen.
local few = 3
local large = 40

local rich = {}

local known = {}
for i, name in ipairs(emoji) do known[name] = i end

local function picture(name, atlas)
  local number = atlas == "emoji" and tonumber(name)
  if number then name = emoji[number // step] .. "_" .. number % step end
  return manager:GetSprite(atlas or "icons", name)
end

--- Lets a text show pictures: <#listen^20> is one of gui/atlas/icons.
function rich.prepare(text)
  text.customGetSprite = picture
end

--- The writing of others as they see it. With a sign behind it that takes no room, nothing begins a tag.
function rich.plain(text)
  return (text:gsub("<", "<\u{2060}"))
end

--- A part of a text in the colour that the theme has for something, such as TextRole.Speaker.
function rich.colored(text, role)
  local color = TextSkin.ColorOf(role)
  return ("<color=#%02X%02X%02X%02X>%s</color>"):format(color.R * 255 // 1, color.G * 255 // 1, color.B * 255 // 1, color.A * 255 // 1, text)
end

function rich.link(target, text)
  return ("<a=%s>%s</a>"):format(target, text)
end

--- Emoji as they move, by their names.
function rich.emoji(name, size)
  return ("<#emoji/%d:%d^%d>"):format(known[name] * step, emoji.moments, size)
end

local function thing(number)
  local found = numbers.loot[tonumber(number)]
  return found and rich.link("thing:" .. number, ("<color=%s>%s</color>"):format(worth[found.worth], found.title))
end

--- What somebody has written, with emoji (:smile:) and things ([#2]), which become links called "thing:2".
function rich.read(text)
  local rest, count = text:gsub(":(%l+):", function(name) return known[name] and "" end)
  local size = count <= few and not rest:find "%S" and large or small
  text = rich.plain(text):gsub(":(%l+):", function(name) return known[name] and rich.emoji(name, size) end)
  return (text:gsub("%[#(%d+)%]", thing))
end

--- Turns the names of things in brackets, such as [Moon Glass], into what others can click.
function rich.write(text)
  return (text:gsub("%[([%a ]+)%]", function(name)
    local found = numbers.loot[name:lower():gsub(" ", "_")]
    return found and ("[#%d]"):format(found.id)
  end))
end

return rich
