-- The scripts of the game. The client runs this file, then the function main, and from then on calls what stands in kx.

local messages = require "core.messages"
local server = require "net.server"
local panels = require "ui.panels"
local scenes = require "scene.scenes"

kx = {
  configs = require "cfg.configs",
  settings = require "core.settings",
  onMessageOld = messages.deliver,
  onMessageNew = server.deliver,
  SceneAdapter = scenes.adapter,
  UIAdapter = panels.adapter,
}

-- The launcher counts the steps up to here and goes on when the last one is done.
local steps = 5

function main()
  -- From now on, a main thread that stands still is noted with the last name that was given here.
  KX.Utility.MainThreadDeadDetector.OnMethod("main")
  scenes.start()
  messages.send("SET_LOADING_PROGTESS", { curProgress = steps, totalProgress = steps })
end
