-- Markup for RichText labels: colours, sprites and links. Text by players is escaped, so that it can't contain any.

local emoji = require "cfg.emoji"
local combat_config = require "game.combat_config"
local rarity_colors = require "cfg.rarity_colors"

local manager = KX.AppFacade.uiManager

-- The factor of an emoji's index in the number that addresses one of its frames: index * spriteStep + frame.
local spriteStep = 10

-- The size of emoji within text, in pixels of the interface.
local emojiSize = 22

-- The maximum number of emoji in a message without text at which they are shown larger.
local maxLargeEmoji = 3

-- The size of emoji in a message of only a few of them, in pixels of the interface.
local largeEmojiSize = 40

local rich = {}

local known = {}
for i, name in ipairs(emoji) do known[name] = i end

local function picture(name, atlas)
  local number = atlas == "emoji" and tonumber(name)
  if number then name = emoji[number // spriteStep] .. "_" .. number % spriteStep end
  return manager:GetSprite(atlas or "icons", name)
end

--- Enables sprites in a RichText label: there, <#listen^20> is the sprite "listen" of gui/atlas/icons, 20 pixels high.
function rich.prepare(label)
  label.customGetSprite = picture
end

--- Escapes text by players. An invisible character of no width after each "<" keeps it from starting a tag.
function rich.plain(text)
  return (text:gsub("<", "<\u{2060}"))
end

--- Returns text in a colour of the theme, such as TextRole.Speaker.
function rich.colored(text, role)
  local color = TextSkin.ColorOf(role)
  return ("<color=#%02X%02X%02X%02X>%s</color>"):format(color.R * 255 // 1, color.G * 255 // 1, color.B * 255 // 1, color.A * 255 // 1, text)
end

function rich.link(target, text)
  return ("<a=%s>%s</a>"):format(target, text)
end

--- Returns the markup of an animated emoji, by its name and its size in pixels of the interface.
function rich.emoji(name, size)
  return ("<#emoji/%d:%d^%d>"):format(known[name] * spriteStep, emoji.moments, size)
end

local function thing(number)
  local found = combat_config.items[tonumber(number)]
  return found and rich.link("thing:" .. number, ("<color=%s>%s</color>"):format(rarity_colors[found.rarity], found.title))
end

--- Converts a chat message for display: escapes it, and replaces emoji (:smile:) and item ids ([#2]). An item becomes a link to "thing:2".
function rich.read(text)
  local rest, count = text:gsub(":(%l+):", function(name) return known[name] and "" end)
  local size = count <= maxLargeEmoji and not rest:find "%S" and largeEmojiSize or emojiSize
  text = rich.plain(text):gsub(":(%l+):", function(name) return known[name] and rich.emoji(name, size) end)
  return (text:gsub("%[#(%d+)%]", thing))
end

--- Converts a written message for sending: item names in brackets, such as [Moon Glass], become item ids, which rich.read shows as links.
function rich.write(text)
  return (text:gsub("%[([%a ]+)%]", function(name)
    local found = combat_config.items[name:lower():gsub(" ", "_")]
    return found and ("[#%d]"):format(found.id)
  end))
end

return rich
