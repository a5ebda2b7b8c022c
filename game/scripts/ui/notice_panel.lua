-- The last news, above in the middle.

local hud = require "ui.hud"
local parts = require "ui.parts"

local notice = { onEscape = hud.onEscape }
local view, ends

local function show(text, seconds)
  ends = seconds and Time.RealTime + seconds
  parts.say(view, text)
end

local function update()
  if ends and Time.RealTime > ends then hud.say(nil) end
end

function notice.onCreate(panel)
  view = panel
  show(hud.news)
  hud.said:Add(show)
  OnFrame:Add(update)
end

function notice.onDestroy()
  hud.said:Remove(show)
  OnFrame:Remove(update)
end

return notice
