-- The flow of the game: title, character editor, valley and vaults, and the reaction to a lost connection. Starts all modules.

local evening_config = require "cfg.evening"
local scenes = require "scene.scenes"
local session = require "game.session"
local account = require "game.account"
local queue = require "game.queue"
local chat = require "game.chat"
local voice = require "game.voice"
local actor = require "game.actor"
local npcs = require "game.npcs"
local remote_entities = require "game.remote_entities"
local hero = require "game.hero"
local warm_up = require "game.warm_up"
local fight = require "game.fight"
local loot = require "game.loot"
local bag = require "game.bag"
local swarm = require "game.swarm"
local target = require "game.target"
local entity_clicks = require "game.entity_clicks"
local buffs = require "game.buffs"
local vaults = require "game.vaults"
local boss_fight = require "game.boss_fight"
local mirror = require "game.mirror"
local wings = require "game.wings"
local riding = require "game.riding"
local balance_puzzle = require "game.balance_puzzle"
local sinking_stones = require "game.sinking_stones"
local chests = require "game.chests"
local code_lock_puzzle = require "game.code_lock_puzzle"
local sign = require "game.sign"
local tutorial = require "game.tutorial"
local day_lighting = require "game.day_lighting"
local belt_lanterns = require "game.belt_lanterns"
local evening = require "game.evening"
local lanterns = require "game.lanterns"
local interactions = require "game.interactions"
local places = require "game.places"
local music = require "game.music"
local wardrobe = require "game.wardrobe"
local weapons = require "game.weapons"
local guide_moth = require "game.guide_moth"
local birds = require "game.birds"
local panels = require "ui.panels"
local boxes = require "ui.boxes"
local hud = require "ui.hud"

local game_flow = {}

local reasons = {
  ACCOUNT_IS_REFUSED = "This account can't play.",
  NAME_IS_TAKEN = "Somebody of that name is in the valley already.",
  NAME_IS_NOT_ALLOWED = "That name can't be used. Take letters and digits.",
  UNREACHABLE = "The server does not answer.",
  LOST = "The connection to the server was lost.",
  NOT_UNDERSTOOD = "The server does not understand this version of the game.",
  TOO_MANY_MESSAGES = "The server was told too much at once.",
  SILENCE = "The server has not heard from you for too long.",
  SERVER_CLOSES = "The server has closed.",
}

--- Returns a message for the player on why the connection has ended, for a reason such as "LOST".
function game_flow.explain(reason)
  return reasons[reason] or "The connection has ended."
end

--- Returns a message for the player on his position in the queue for a full server, with the estimated waiting time in seconds.
function game_flow.explainQueue(position, seconds)
  return ("The server is full. You are number %d in the queue, for about %d s."):format(position, seconds)
end

--- Disconnects from the server and returns to the title screen.
function game_flow.leave()
  session.leave()
  scenes.open "login"
end

-- Why the connection was lost or the login refused. Each new scene asks the player whether to try again, until he has decided. Nil after
-- that, and on the title screen.
local missed

local function onLost(reason)
  missed = scenes.name ~= "login" and reason or nil
  if not missed or not scenes.isReady then return end
  hud.notify(nil)
  boxes.ask("Cut off", game_flow.explain(reason), "To the title", game_flow.leave, "Try again", function()
    missed = nil
    hud.notify "Looking for the server…"
    session.login(session.name, session.server)
  end)
end

-- The entrance to the valley, as named in the protocol, by the scene that the hero comes from. "BACK" is his last position.
local entrances = { login = "ROAD", world = "BACK", vaults = "WATCHTOWER" }

-- The entrance for the next time that the hero enters the valley.
local entrance = "ROAD"

--- Called when a scene is loaded: enters the valley on the server, or opens the panel of the character editor, and asks the player about a
--- lost connection.
local function onReady(name)
  if name == "world" then session.enterWorld(entrance) end
  if name == "mirror" then panels.openFixed("mirror_panel", "World") end
  if missed then onLost(missed) end
end

--- Returns where the hero waits for the server: at the entrance, or at his last position if he returns from the character editor. Meanwhile,
--- the land around him is loaded.
local function waitingPlace()
  if entrance == "BACK" and hero.lastPlace then return hero.lastPlace end
  local place = entrance == "WATCHTOWER" and evening_config.entrances.watchtower or evening_config.entrances.road
  return Vector3(place.at[1], place.height, place.at[2])
end

local stairs = Vector3(48, 0.1, 5)

--- Starts to download resources that were published ahead of their release ("--ahead").
local function preload()
  local updater = KX.Manager.ResourcesUpdater.instance
  if updater and updater.needPreDownload then updater:InGameStartDownPatch(updater.preloadPatchList, KX.Manager.PatchType.Pre) end
end

function game_flow.start()
  preload()
  account.start()
  scenes.opened:Add(function(name)
    if name == "world" then hero.create(waitingPlace()) end
    if name == "vaults" then hero.create(stairs) end
  end)
  scenes.leaving:Add(function(name)
    actor.clear()
    entrance = entrances[scenes.name] or entrance
    panels.openFixed("loading_panel", "Loading")
    panels.closeAll()
    -- The time it takes to open is hidden by the loading screen.
    if name == "login" then panels.openSoon "login_panel" end
  end)
  scenes.ready:Add(onReady)
  scenes.failed:Add(function(name, problem)
    boxes.ask("The way is blocked", "The land can't be shown: " .. name .. " (" .. problem .. ").", "Quit", KX.Utility.PUtil.QuitGame, "Try again", function()
      scenes.open(scenes.name)
    end)
  end)

  session.accepted:Add(function()
    if scenes.name == "login" then
      if wardrobe.isChosen() then scenes.open "world" else mirror.open "world" end
    elseif scenes.name == "mirror" then
      mirror.hurry()
    elseif scenes.name == "world" and scenes.isReady then
      session.enterWorld(entrance)
    end
  end)
  session.entered:Add(function()
    -- The camera angle of the title screen.
    if entrance == "ROAD" then hero.body.entity:SetCameraPosition({ x = 2 }, true) end
    -- The entrance after a reconnect: the hero's last position.
    entrance = "BACK"
    hud.notify(nil)
    hud.open()
  end)
  session.lost:Add(onLost)
  session.refused:Add(onLost)
  -- The title screen has its own text. In the world, a player can get into the queue by a reconnect.
  queue.moved:Add(function(position, seconds)
    if scenes.name ~= "login" then hud.notify(game_flow.explainQueue(position, seconds)) end
  end)
  chat.start()
  voice.start()
  remote_entities.start()
  hero.start()
  warm_up.start()
  fight.start()
  loot.start()
  bag.start()
  swarm.start()
  target.start()
  entity_clicks.start()
  buffs.start()
  vaults.start()
  boss_fight.start()
  mirror.start()
  wings.start()

  -- The order of these modules is the priority of their interactions.
  lanterns.start()
  riding.start()
  balance_puzzle.start()
  sinking_stones.start()
  chests.start()
  code_lock_puzzle.start()
  sign.start()
  tutorial.start()
  npcs.start()
  riding.addHorseInteraction()
  day_lighting.start()
  belt_lanterns.start()
  evening.start()
  interactions.start()
  places.start()
  music.start()
  birds.start()
  weapons.start()
  guide_moth.start()
end

return game_flow
