-- The entry point of the game's scripts. The client runs this file, then the function main, and from then on calls the functions in kx.

local messages = require "core.messages"
local server = require "net.server"
local settings = require "core.settings"
local adaptive_quality = require "core.adaptive_quality"
local scenes = require "scene.scenes"
local vegetation = require "scene.vegetation"
local footsteps = require "scene.footsteps"
local panels = require "ui.panels"
local game_flow = require "game.game_flow"
local camera_modes = require "game.camera_modes"
local console = require "core.console"

UIConst = require "cfg.ui_const"
EntityConfig = require "cfg.entity_config"

kx = {
  configs = require "cfg.configs",
  settings = settings,
  onMessageOld = messages.deliver,
  onMessageNew = server.deliver,
  SceneAdapter = scenes.adapter,
  UIAdapter = panels.adapter,
  ClientAnimalsManager = { getFishConfig = function(fishType) return require "cfg.fish"[fishType] end },
}

-- The developers' stage is loaded on first use: the players' edition doesn't contain it.
setmetatable(kx, { __index = function(_, name) return name == "stage" and require "makers.stage" or nil end })

-- The number of startup steps. The client's boot continues after the last one. Must equal totalLoadingProgress in InitSceneEntry.
local steps = 5

function main()
  -- If the main thread hangs from now on, the log entry names the last method that was given here.
  KX.Utility.MainThreadDeadDetector.OnMethod("main")
  settings.restore()
  adaptive_quality.start()
  scenes.start()
  vegetation.start()
  footsteps.start()
  game_flow.start()
  camera_modes.start()
  console.start()
  messages.send("SET_LOADING_PROGTESS", { curProgress = steps, totalProgress = steps })
end
