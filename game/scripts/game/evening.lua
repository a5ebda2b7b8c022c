-- The state of the evening: which lanterns burn, and whether the watchtower is open. The server shares it among all players.

local hud = require "ui.hud"
local evening_config = require "cfg.evening"
local panels = require "ui.panels"
local server = require "net.server"
local session = require "game.session"
local scenes = require "scene.scenes"
local day_lighting = require "game.day_lighting"
local cutscenes = require "game.cutscenes"

local evening = {
  --- The ids of the burning lanterns, as keys.
  burning = {},

  --- Raised when the server has sent the burning lanterns: after the hero has entered, and after each change.
  changed = Event(),

  --- Raised when any player lights a lantern while the hero is in the world; with its id and the number of burning lanterns.
  lanternLit = Event(),
}

--- Returns the number of burning lanterns.
function evening.count()
  local count = 0
  for _ in pairs(evening.burning) do count = count + 1 end
  return count
end

--- Whether enough lanterns burn to open the watchtower's door.
function evening.isOpen()
  return evening.count() >= evening_config.lanternsToOpen
end

-- Whether the server has sent the burning lanterns since the hero entered the world. The player is only notified of later changes.
local isKnown = false

--- Shows a copy of the hero on the broken wall of the watchtower, looking over the valley.
local function standOnTower()
  KX.AppFacade.cutsceneManager:CloneMainPlayer { id = 1, pos = { 93, 39.62, 205.8 }, rot = { 0, 147, 0 } }
end

-- The hours between which the cutscene of the morning can begin.
local sunrise, morning = 5.3, 9

--- Plays the cutscene of the morning as soon as it can begin: in the valley, in the morning. Called each frame after a victory over the
--- boss.
local function awaitMorning()
  if scenes.name ~= "world" or not scenes.isReady or day_lighting.hour() < sunrise or day_lighting.hour() > morning or panels.isAnyOpen() then return end
  OnFrame:Remove(awaitMorning)
  cutscenes.play("dawn", {
    { seconds = 7, from = Vector3(90.6, 41.2, 209.6), to = Vector3(88.8, 43.6, 212.6), at = Vector3(102, 37, 192), past = Vector3(110, 32, 180), fov = 46, begins = standOnTower },
    { seconds = 6, from = Vector3(160.5, 5.7, 130), to = Vector3(158, 5, 129), at = Vector3(149, 3.5, 116), fov = 44 },
  }, function() hud.notify("The watchman's wings carry you home. Jump off the hill, and once more in the air", 12) end)
end

--- Notifies the player of the new number of burning lanterns.
local function notifyPlayer()
  local count = evening.count()
  if count == 0 then
    hud.notify("The lanterns go out one by one, and the mist comes back", 8)
  elseif count == evening_config.lanternsToOpen then
    hud.notify("A bell rings below the watchtower. Its door stands open", 8)
  elseif count < evening_config.lanternsToOpen then
    hud.notify(("%d of %d lanterns burn%s"):format(count, evening_config.lanternsToOpen, count == 1 and "s" or ""), 4)
  else
    hud.notify(count .. " lanterns burn", 4)
  end
end

--- Handles the list of burning lanterns, which the server sends after the hero has entered the world and after each change.
local function onLit(message)
  local before = evening.burning
  evening.burning = {}
  for _, light in ipairs(message.lights) do evening.burning[light] = true end
  evening.changed:Run()
  if not isKnown then
    isKnown = true
    return
  end
  notifyPlayer()
  for light in pairs(evening.burning) do
    if not before[light] then evening.lanternLit:Run(light, evening.count()) end
  end
end

function evening.start()
  server.on("Dawn", function(message)
    local isOwn = message.name == session.name
    -- A player who stayed in the vaults until the previous morning was over has missed its cutscene.
    OnFrame:Remove(awaitMorning)
    if isOwn then OnFrame:Add(awaitMorning) end
    hud.notify((isOwn and "You have beaten" or message.name .. " has beaten") .. " the keeper of the vaults. The night is over", 8)
  end)
  session.entered:Add(function() isKnown = false end)
  server.on("Lit", onLit)
end

return evening
