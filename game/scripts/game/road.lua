-- The road through the game: from the title into the world, and back.

local scenes = require "scene.scenes"
local session = require "game.session"
local panels = require "ui.panels"
local boxes = require "ui.boxes"

local road = {}

local reasons = {
  UNREACHABLE = "The server does not answer.",
  LOST = "The connection to the server was lost.",
  NOT_UNDERSTOOD = "The server does not understand this version of the game.",
  TOO_MANY_MESSAGES = "The server was told too much at once.",
  SILENCE = "The server has not heard from you for too long.",
  SERVER_CLOSES = "The server has closed.",
}

--- What happened to a connection, in words.
function road.explain(reason)
  return reasons[reason] or "The connection has ended."
end

--- Goes back to the title screen.
function road.leave()
  session.leave()
  scenes.open "login"
end

local function onLost(reason)
  if scenes.name ~= "world" then return end
  boxes.ask("Cut off", road.explain(reason), "To the title", road.leave, "Try again", function()
    session.login(session.name, session.place)
  end)
end

local function onReady(name)
  if name == "login" then panels.open "login_panel" else session.enterWorld() end
end

function road.start()
  scenes.leaving:on(function()
    panels.openFixed("loading_panel", "Loading")
    panels.closeAll()
  end)
  scenes.ready:on(onReady)
  scenes.failed:on(function(name, problem)
    boxes.ask("The way is blocked", "The land can't be shown: " .. name .. " (" .. problem .. ").", "Quit", KX.Utility.PUtil.QuitGame, "Try again", function()
      scenes.open(scenes.name)
    end)
  end)

  session.accepted:on(function()
    if scenes.name == "world" then session.enterWorld() else scenes.open "world" end
  end)
  session.entered:on(function() panels.openFixed("hud_panel", "World") end)
  session.lost:on(onLost)
end

return road
