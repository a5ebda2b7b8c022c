-- The chat. Return opens the input field and the history; otherwise, the last lines are shown for a while.

local chat = require "game.chat"
local emoji = require "cfg.emoji"
local hud = require "ui.hud"
local keys = require "core.keys"
local combat_config = require "game.combat_config"
local panels = require "ui.panels"
local parts = require "ui.parts"
local rich = require "ui.rich"
local server = require "net.server"
local session = require "game.session"
local item_view = require "ui.item_view"
local voice = require "game.voice"

local RichText = KX.Utility.RichText

-- The chat's distance from the lower edge of the screen if there is room beside the quick slots, in pixels of the interface.
local lowOffset = 24

-- The chat's distance from the lower edge of the screen if it is above the quick slots, in pixels of the interface.
local middleOffset = 96

-- The chat's distance from the lower edge of narrow windows, in pixels of the interface. It is above the interaction prompt, which reaches
-- into its column there.
local narrowOffset = 200

-- The distance of the chat from the lower edge of the screen with touch input, in pixels of the interface. It is above the virtual stick
-- then.
local highOffset = 240

-- The minimum width of the interface at which the chat fits beside the quick slots, in its pixels.
local minWidthBeside = 1300

-- The maximum height of the chat lines while the chat history is open, in pixels of the interface.
local openHeight = 240

-- The maximum height of the chat lines while the chat history is closed, in pixels of the interface.
local closedHeight = 104

-- The margins above and below the chat lines, added together, in pixels of the interface.
local margin = 20

-- The spacing between two chat lines, in pixels of the interface.
local spacing = 4

-- Seconds for which the last chat lines stay visible after one was received, while the chat history is closed.
local secondsToRead = 20

local panel = { onEscape = hud.onEscape }
local view, field, list, room, ruler, area, newer

-- Whether the chat history is open, when it was last used, and whether it is scrolled to the newest line.
local isOpen, lastUsed, isAtEnd = false, -math.huge, true

-- Seconds from the last use of the chat history until it closes, with mouse and keyboard.
local mouseLinger = 0.5

-- Seconds from the last use of the chat history until it closes, during touch input.
local touchLinger = 6

-- When the last chat line was received; nil if none was since the panel was created.
local lastReceived

-- The chat line that each row of the list shows, by the row's text component.
local lines = {}

-- ---- Lines ----

local function markup(line)
  if line.beginsDay then return ("<size=13>%s</size>"):format(rich.colored(chat.dayName(line.time), TextRole.Caption)) end
  local name = rich.colored(rich.link("speaker", rich.plain(line.name)), line.name == session.name and TextRole.Ours or TextRole.Speaker)
  if not line.voice then return name .. "  " .. rich.read(line.text) end
  local said = ("<#listen^20> %d s"):format(math.max(1, math.floor(line.seconds + 0.5)))
  return name .. "  " .. rich.link("voice", voice.playing == line.voice and rich.colored(said, TextRole.Speaker) or said)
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

--- Appends text to the chat's input field and focuses it.
local function write(text)
  EventSystem.Current:Select(field.GameObject)
  field.Text = field.Text .. text
  field.CaretPosition = #field.Text
end

local function showThing(thing)
  closeAside()
  parts.show(view, "Chat/Thing", true)
  item_view.paint(parts.get(view, "Chat/Thing/Icon", Image), thing)
  parts.write(view, "Chat/Thing/Text", ("%s\n%s"):format(rich.colored(thing.title, TextRole.Ours), thing.sentence or ""))
end

local function onClick(line, target)
  local thing = target:match "^thing:(%d+)$"
  if thing then showThing(combat_config.items[tonumber(thing)])
  elseif target == "voice" then voice.togglePlayback(line.voice)
  elseif target == "speaker" and line.name ~= session.name then write(line.name .. ", ")
  end
end

--- Fills a row of the list with a chat line. The entry is the line's index in chat.lines, negated, so that the list begins with the newest.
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

-- ---- History ----

local function goToEnd()
  if #chat.lines > 0 then list:LocationToRealIndexOnTop(-#chat.lines) end
end

--- Updates the chat history after a change; with the new line, if any. Scrolls to the newest line, unless the player has scrolled back.
local function showLines(line)
  if line then lastReceived = Time.RealTime end
  list:SetWrapLimit(-#chat.lines, 0)
  if isAtEnd then goToEnd() else list:RefreshChildData() end
end

--- Sets the height of the list to that of the newest lines which fit completely, so that the top one isn't cut.
local function fit()
  local most, height = isOpen and openHeight or closedHeight, -spacing
  for i = #chat.lines, 1, -1 do
    local more = height + spacing + measure(chat.lines[i])
    if more > most and height > 0 then break end
    height = more
  end
  height = math.min(height, most) + margin
  if room.PreferredHeight == height then return end
  room.PreferredHeight = height
  if isAtEnd then goToEnd() end
end

--- Updates the placeholder text of the input field, and the button for voice messages.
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

-- Whether a panel was open in the last frame. If so, the Return key may have closed it, and doesn't open the input field.
local wasCovered = false

-- Whether a voice message is being recorded by the key, not by the button on the screen.
local speaksByKey = false

local function readKeys()
  local isCovered = panels.isAnyOpen()
  local isFree = not field.IsFocused and not isCovered and not wasCovered
  if isFree and keys.wasPressed "speak" then EventSystem.Current:Select(field.GameObject) end
  if isFree and keys.wasPressed "voice" then
    speaksByKey = true
    voice.startRecording()
  elseif speaksByKey and not keys.isHeld "voice" then
    speaksByKey = false
    voice.stopRecording()
  end
  wasCovered = isCovered
end

--- Sets the chat's distance from the lower edge of the screen, by the input device and the width of the interface.
local function updatePosition()
  -- A touch on the chat may be the first one. It would miss the field if the chat moved away from under the finger.
  if area.State ~= ControlState.Normal then return end
  local lift, foot = hud.liftAboveSlots(view), lowOffset
  if EventSystem.Current.IsByTouch then foot = highOffset + lift
  elseif lift > 0 then foot = narrowOffset
  elseif view.Transform.Rect.Width < minWidthBeside then foot = middleOffset
  end
  area.RectTransform.AnchoredPosition = Vector2(24, foot)
end

local function update()
  readKeys()
  updatePosition()
  local isOver = area.State ~= ControlState.Normal
  if field.IsFocused or (isOpen and isOver) then lastUsed = Time.RealTime end
  local opens = Time.RealTime - lastUsed < (EventSystem.Current.IsByTouch and touchLinger or mouseLinger)
  if opens ~= isOpen then
    isOpen = opens
    parts.show(view, "Chat/Write/Smile", isOpen)
    showHint()
    if not isOpen then
      closeAside()
      goToEnd()
    end
  end
  local isShown = #chat.lines > 0 and (isOpen or (lastReceived ~= nil and (isOver or Time.RealTime - lastReceived < secondsToRead)))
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

-- ---- Creation and destruction ----

--- Fills the list of emoji to choose from. Three rows of cells suffice, since they are reused while scrolling.
local function offerEmoji()
  local grid = parts.get(view, "Chat/Emoji/View/Content", KX.Utility.GridAndLoop)
  local template = grid.Transform:GetChild(0)
  for _ = 2, 3 * grid.ConstraintCount do parts.copy(template) end
  grid.onInitializeItem = function(cell, _, entry)
    local name, picture = emoji[entry + 1], parts.get(cell, "Picture", RichText)
    rich.prepare(picture)
    picture.Text = rich.emoji(name, 32)
    cell:GetComponent(UIButton).actionClick = function() write((":%s:"):format(name)) end
  end
  grid:SetMinMaxIndex(0, #emoji)
end

function panel.onCreate(made)
  -- Offline, there is no chat.
  parts.show(made, "Chat", server.isReceiving)
  if not server.isReceiving then return end
  view = made
  field, area, newer = parts.get(view, "Chat/Write/Field", InputField), parts.get(view, "Chat", UIButton), parts.find(view, "Chat/Lines/Newer").GameObject
  room, list = parts.get(view, "Chat/Lines", LayoutElement), parts.get(view, "Chat/Lines/View/Content", KX.Utility.GridAndLoopAdapt)
  ruler = parts.get(view, "Chat/Lines/View/Ruler", RichText)
  isOpen, lastUsed, isAtEnd, lastReceived = false, -math.huge, true, nil
  list.onUpdateItem = showLine
  offerEmoji()
  field:add_Submitted(function(text)
    field.Text = ""
    chat.send(rich.write(text))
  end)
  parts.onClick(view, "Chat/Write/Smile", function()
    local isShown = parts.find(view, "Chat/Emoji").GameObject.ActiveSelf
    closeAside()
    parts.show(view, "Chat/Emoji", not isShown)
    write ""
  end)
  parts.onClick(view, "Chat/Lines/Newer", goToEnd)
  local speak = parts.get(view, "Chat/Write/Speak", UIButton)
  speak.actionPress, speak.actionRelease = voice.startRecording, voice.stopRecording
  onVoice()
  chat.changed:Add(showLines)
  voice.changed:Add(onVoice)
  hud.inputChanged:Add(showHint)
  OnLateFrame:Add(update)
end

function panel.onDestroy()
  voice.stopRecording()
  OnLateFrame:Remove(update)
  chat.changed:Remove(showLines)
  voice.changed:Remove(onVoice)
  hud.inputChanged:Remove(showHint)
  field, lines = nil, {}
end

return panel
