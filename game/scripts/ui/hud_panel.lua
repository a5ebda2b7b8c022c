-- What lies over the world while one plays: the chat, the names of others, and the way to the menu.

local parts = require "ui.parts"
local panels = require "ui.panels"
local server = require "net.server"
local chat = require "ui.chat"
local combat = require "ui.combat"
local plates = require "ui.plates"
local hero = require "game.hero"
local steering = require "game.steering"

local hud = {}
local view

-- Whoever has walked once knows how.
local hasWalked = false

--- Tells the player something until the next news; nil takes it away.
function hud.say(text)
  if view then parts.say(view, text) end
end

local function tellHowToWalk()
  hud.say "Run with W A S D or the arrow keys, look around with the right mouse button"
  view:StartRoutine(function()
    coroutine.yield()
    local start = hero.place()
    repeat coroutine.yield() until not hero.body or Vector3.Distance(hero.place(), start) > 2
    hasWalked = true
    hud.say(nil)
  end)
end

--- Nobody walks off while a panel is open.
local function steer()
  steering.isOn = not panels.isAnyOpen()
end

function hud.onCreate(panel)
  view = panel
  OnFrame:Add(steer)
  -- Without a server there is nobody to talk to.
  parts.show(view, "Chat", server.isHeard)
  if server.isHeard then chat.start(view) end
  plates.start(view)
  combat.start(view)
  parts.onClick(view, "Corner/Menu", function() panels.open "menu_panel" end)
  if not hasWalked then tellHowToWalk() end
  -- What was clicked last on the title screen must not hear of Return any more.
  EventSystem.Current:Select(nil)
end

--- Escape comes here first, since this panel is always open.
function hud.onEscape()
  if chat.isWriting() then return true end
  if not panels.escape() then panels.open "menu_panel" end
  return true
end

function hud.onDestroy()
  view = nil
  OnFrame:Remove(steer)
  chat.stop()
  plates.stop()
  combat.stop()
end

return hud
