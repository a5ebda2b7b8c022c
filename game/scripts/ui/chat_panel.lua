-- What is said to the world. Return opens the field to write in, and with it all that was said before; else the last lines are there
-- for a while.

local chat = require "game.chat"
local emoji = require "cfg.emoji"
local hud = require "ui.hud"
local keys = require "core.keys"
local numbers = require "game.numbers"
local panels = require "ui.panels"
local parts = require "ui.parts"
local rich = require "ui.rich"
local server = require "net.server"
local session = require "game.session"
local things = require "ui.things"
local voice = require "game.voice"

local RichText = KX.Utility.RichText

-- How high it stands above the edge: beside the skills, over them, and over the stick while fingers play.
local low = 24
local middle = 96
local high = 240

-- Beside the skills there is room on an interface that is so wide.
local wide = 1300

-- How high the lines may be together, while one writes or reads and else, in pixels of the interface.
local reads = 240
local listens = 104

-- What lies around all of them, and between two.
local margin = 20
local spacing = 4

-- So long the last lines are there, in seconds.
local secondsToRead = 20

local panel = { onEscape = hud.onEscape }
local view, field, list, room, ruler, area, newer

-- Whether it is open to write and read, when one last did, and whether the newest line is in view.
local isOpen, used, isAtEnd = false, 0, true

-- It stays open for so long behind a mouse that leaves it, and behind a finger, which is gone after each pull, in seconds.
local lingers = 0.5
local lingersByTouch = 6

-- Since when the last line is there.
local fresh

-- What each row shows now, by its text.
local lines = {}

-- ---- One line ----

local function markup(line)
  if line.day then return ("<size=13>%s</size>"):format(rich.colored(line.day, TextRole.Caption)) end
  local name = rich.colored(rich.link("speaker", rich.plain(line.name)), line.name == session.name and TextRole.Ours or TextRole.Speaker)
  if not line.voice then return name .. "  " .. rich.read(line.text) end
  local said = ("<#listen^20> %d s"):format(math.max(1, math.floor(line.seconds + 0.5)))
  return name .. "  " .. rich.link("voice", voice.heard == line.voice and rich.colored(said, TextRole.Speaker) or said)
end

local function measure(line)
  if not line.height then
    ruler.Text = markup(line)
    line.height = ruler.preferredHeight
  end
  return line.height
end

local function closeAside()
  parts.show(view, "Chat/Thing", false)
  parts.show(view, "Chat/Emoji", false)
end

--- Goes on writing behind what is there.
local function write(text)
  EventSystem.Current:Select(field.GameObject)
  field.Text = field.Text .. text
  field.CaretPosition = #field.Text
end

local function showThing(thing)
  closeAside()
  parts.show(view, "Chat/Thing", true)
  things.paint(parts.get(view, "Chat/Thing/Icon", Image), thing)
  parts.write(view, "Chat/Thing/Text", ("%s\n%s"):format(rich.colored(thing.title, TextRole.Ours), thing.sentence or ""))
end

local function onClick(line, target)
  local thing = target:match "^thing:(%d+)$"
  if thing then showThing(numbers.loot[tonumber(thing)])
  elseif target == "voice" then voice.hear(line.voice)
  elseif target == "speaker" and line.name ~= session.name then write(line.name .. ", ")
  end
end

--- The list counts from below, so its entries are the numbers of the lines, below 0.
local function showLine(object, entry)
  local line, text = chat.lines[-entry], object:GetComponent(RichText)
  if not lines[text] then
    rich.prepare(text)
    text.onHrefClick = function(target) onClick(lines[text], target) end
  end
  lines[text] = line
  text.Text = markup(line)
  object.Transform.SizeDelta = Vector2(336, measure(line))
end

-- ---- All of them ----

local function goToEnd()
  if #chat.lines > 0 then list:LocationToRealIndexOnTop(-#chat.lines) end
end

--- Shows what is new. Who reads further up stays where he is.
local function showLines(line)
  if line then fresh = Time.RealTime end
  list:SetWrapLimit(-#chat.lines, 0)
  if isAtEnd then goToEnd() else list:RefreshChildData() end
end

local function fit()
  local most, height = isOpen and reads or listens, -spacing
  for i = #chat.lines, 1, -1 do
    height = height + measure(chat.lines[i]) + spacing
    if height >= most then break end
  end
  height = math.min(height, most) + margin
  if room.PreferredHeight == height then return end
  room.PreferredHeight = height
  if isAtEnd then goToEnd() end
end

--- What the field says as long as nobody writes there.
local function showHint()
  local hint = ("%s to write, hold %s to speak"):format(keys.name "speak", keys.name "voice")
  if voice.since then hint = "Speaking…"
  elseif isOpen then hint = "What is there to say?"
  elseif EventSystem.Current.IsByTouch then hint = "Tap to write"
  elseif voice.isMute then hint = keys.name "speak" .. " to write"
  end
  parts.write(view, "Chat/Write/Field/View/Hint", hint)
  parts.show(view, "Chat/Write/Speak", not voice.isMute)
  parts.get(view, "Chat/Write/Speak", Skin).Role = voice.since and SkinRole.Primary or SkinRole.Floating
end

-- ---- Keys and pointer ----

-- Whether a panel was open in the last frame: the Return that closes it doesn't open the field.
local wasCovered = false

-- Whether the key is held to speak, not the button.
local speaksByKey = false

local function listen()
  local isCovered = panels.isAnyOpen()
  local isFree = not field.IsFocused and not isCovered and not wasCovered
  if isFree and keys.wasPressed "speak" then EventSystem.Current:Select(field.GameObject) end
  if isFree and keys.wasPressed "voice" then
    speaksByKey = true
    voice.speak()
  elseif speaksByKey and not keys.isHeld "voice" then
    speaksByKey = false
    voice.finish()
  end
  wasCovered = isCovered
end

--- Fingers and windows come and go.
local function makeWay()
  local foot = EventSystem.Current.IsByTouch and high or view.Transform.Rect.Width < wide and middle or low
  area.RectTransform.AnchoredPosition = Vector2(24, foot)
end

local function update()
  listen()
  makeWay()
  local isOver = area.State ~= ControlState.Normal
  if field.IsFocused or (isOpen and isOver) then used = Time.RealTime end
  local opens = Time.RealTime - used < (EventSystem.Current.IsByTouch and lingersByTouch or lingers)
  if opens ~= isOpen then
    isOpen = opens
    parts.show(view, "Chat/Write/Smile", isOpen)
    showHint()
    if not isOpen then
      closeAside()
      goToEnd()
    end
  end
  local isShown = #chat.lines > 0 and (isOpen or (fresh ~= nil and (isOver or Time.RealTime - fresh < secondsToRead)))
  if room.GameObject.ActiveSelf ~= isShown then room.GameObject:SetActive(isShown) end
  if isShown then
    fit()
    list:CheckWrapContent()
    isAtEnd = list:CheckScrollInTop()
    if newer.ActiveSelf ~= (isOpen and not isAtEnd) then newer:SetActive(not newer.ActiveSelf) end
  end
end

local function onVoice()
  showHint()
  showLines()
end

-- ---- Its life ----

--- Three lines of cells show any number of them.
local function offerEmoji()
  local grid = parts.get(view, "Chat/Emoji/View/Content", KX.Utility.GridAndLoop)
  local template = grid.Transform:GetChild(0)
  for _ = 2, 3 * grid.ConstraintCount do parts.copy(template) end
  grid.onInitializeItem = function(cell, _, entry)
    local name, picture = emoji[entry + 1], cell.Transform:Find("Picture"):GetComponent(RichText)
    rich.prepare(picture)
    picture.Text = rich.emoji(name, 32)
    cell:GetComponent(UIButton).actionClick = function() write((":%s:"):format(name)) end
  end
  grid:SetMinMaxIndex(0, #emoji)
end

function panel.onCreate(made)
  -- Without a server there is nobody to talk to.
  parts.show(made, "Chat", server.isHeard)
  if not server.isHeard then return end
  view = made
  field, area, newer = parts.get(view, "Chat/Write/Field", InputField), parts.get(view, "Chat", UIButton), parts.find(view, "Chat/Lines/Newer").GameObject
  room, list = parts.get(view, "Chat/Lines", LayoutElement), parts.get(view, "Chat/Lines/View/Content", KX.Utility.GridAndLoopAdapt)
  ruler = parts.get(view, "Chat/Lines/View/Ruler", RichText)
  isOpen, used, isAtEnd, fresh = false, 0, true, nil
  list.onUpdateItem = showLine
  offerEmoji()
  field:add_Submitted(function(text)
    field.Text = ""
    chat.say(rich.write(text))
  end)
  parts.onClick(view, "Chat/Write/Smile", function()
    local isShown = parts.find(view, "Chat/Emoji").GameObject.ActiveSelf
    closeAside()
    parts.show(view, "Chat/Emoji", not isShown)
    write ""
  end)
  parts.onClick(view, "Chat/Lines/Newer", goToEnd)
  local speak = parts.get(view, "Chat/Write/Speak", UIButton)
  speak.actionPress, speak.actionRelease = voice.speak, voice.finish
  onVoice()
  chat.changed:Add(showLines)
  voice.changed:Add(onVoice)
  hud.touched:Add(showHint)
  OnLateFrame:Add(update)
end

function panel.onDestroy()
  voice.finish()
  OnLateFrame:Remove(update)
  chat.changed:Remove(showLines)
  voice.changed:Remove(onVoice)
  hud.touched:Remove(showHint)
  field, lines = nil, {}
end

return panel
