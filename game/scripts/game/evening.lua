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

  --- Whether the player has defeated the boss of the vaults, and the cutscene of the morning is still to come.
  awaitsMorning = false,

  --- Raised when the player or, at night, any other one has defeated the boss of the vaults.
  bossDefeated = Event(),

  --- Raised when a new evening begins: the lanterns of the last one have gone out.
  begun = Event(),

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

-- The hour at which the day begins, and those between which the cutscene of the morning can begin.
local dawn, sunrise, morning = 5, 5.3, 9

--- Whether it is day. The lanterns of the last evening still burn then, and go out when the next one begins.
function evening.isDay()
  local hour = day_lighting.hour()
  return hour > dawn and hour < evening_config.startHour
end

--- Whether the morning, with its cutscene, is over, and the next evening has not begun.
local function isMorningOver()
  return evening.isDay() and day_lighting.hour() > morning
end

-- Whether the server has sent the burning lanterns since the hero entered the world. The player is only notified of later changes.
local isKnown = false

--- Shows a copy of the hero on the broken wall of the watchtower, looking over the valley.
local function standOnTower()
  KX.AppFacade.cutsceneManager:CloneMainPlayer { id = 1, pos = { 93, 39.62, 205.8 }, rot = { 0, 147, 0 } }
end

--- Plays the cutscene of the morning as soon as it can begin: in the valley, in the morning. A player who stays in the vaults until later, or
--- has won by day, misses it.
local function awaitMorning()
  evening.awaitsMorning = evening.awaitsMorning and not isMorningOver()
  if not evening.awaitsMorning or scenes.name ~= "world" or not scenes.isReady or panels.isAnyOpen() then return end
  if not evening.isDay() or day_lighting.hour() < sunrise then return end
  evening.awaitsMorning = false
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

--- Whether a lantern of a list has gone out since, which happens when a new evening begins. The player may have missed that, and others may have
--- lit some lanterns again.
local function hasAnyGoneOut(before)
  for id in pairs(before) do
    if not evening.burning[id] then return true end
  end
  return false
end

--- Handles the list of burning lanterns, which the server sends after the hero has entered the world and after each change.
local function onLit(message)
  local before = evening.burning
  evening.burning = {}
  for _, light in ipairs(message.lights) do evening.burning[light] = true end
  evening.changed:Run()
  if hasAnyGoneOut(before) then evening.begun:Run() end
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
    evening.awaitsMorning = isOwn
    local news = isOwn and "You have beaten the keeper of the vaults. " or message.name .. " has beaten the keeper of the vaults. "
    hud.notify(news .. (isMorningOver() and "But it is day, and he will be back tonight" or "The night is over"), 8)
    evening.bossDefeated:Run()
  end)
  OnFrame:Add(awaitMorning)
  session.entered:Add(function() isKnown = false end)
  server.on("Lit", onLit)
end

return evening
