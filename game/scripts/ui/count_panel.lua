-- Asks for a number of items.

local panels = require "ui.panels"
local parts = require "ui.parts"

local screen = { onEscape = panels.onEscape }
local question

--- Asks the player for a number from 1 to a maximum, and passes it to the callback, unless the player cancels. With a maximum of 1, passes
--- 1 without asking.
function screen.ask(title, most, onAnswer)
  if most == 1 then return onAnswer(1) end
  question = { title = title, most = most, onAnswer = onAnswer }
  panels.open "count_panel"
end

local function answer(view)
  local count = math.tointeger(tonumber(parts.get(view, "Panel/Amount/Field", KX.Utility.UIItemSplitField).Text))
  panels.close(view)
  if count and count > 0 then question.onAnswer(count) end
end

function screen.onCreate(view)
  parts.write(view, "Panel/Title", question.title)
  local field = parts.get(view, "Panel/Amount/Field", KX.Utility.UIItemSplitField)
  field.maxValue, field.Text = question.most, tostring(question.most)
  parts.onClick(view, "Panel/Amount/Less", function() field:Minus() end)
  parts.onClick(view, "Panel/Amount/More", function() field:Add() end)
  parts.onClick(view, "Panel/Done", function() answer(view) end)
  EventSystem.Current:Select(parts.find(view, "Panel/Done").GameObject)
end

return screen
