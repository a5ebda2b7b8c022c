-- The player's session on a game server, from the login to the disconnect.

local pb = require "pb"
local account = require "game.account"
local connection = require "net.connection"
local server = require "net.server"
local queue = require "game.queue"
local scenes = require "scene.scenes"
local wardrobe = require "game.wardrobe"

local results = pb.enum "game.LoginResult.Result"
local entrances = pb.enum "game.EnterWorld.Entrance"

local session = {
  --- The player's name.
  name = nil,

  --- The player's game server, an entry of account.servers.
  server = nil,

  --- Raised when the server has accepted the login.
  accepted = Event(),

  --- Raised when the login was rejected; with the reason, such as "NAME_IS_TAKEN".
  refused = Event(),

  --- Raised when the player has entered the world; with the server's message on the state of the world.
  entered = Event(),

  --- Raised when the connection is lost or has failed; with the reason, as in net/connection.lua.
  lost = Event(),
}

-- Whether the player has asked to enter the world, and hasn't left the scene since.
local isInWorld = false

-- The preferences, and the name of the entry with the last server's address and the session's encryption key. With this key, a returning
-- player gets his items back, even after a restart of the game. Other servers don't receive it.
local prefs, lastSession = KX.Utility.PrefsUtil, "VELMORA_SESSION"

local function address()
  return session.server.ip .. ":" .. session.server.port
end

local function reconnectKey()
  local known, key = prefs.GetString(lastSession, ""):match "^(%S+) (%S+)$"
  return known == address() and key or nil
end

local function connect()
  connection.open(session.server.ip, session.server.port, {
    opened = function() server.send("Login", { name = session.name, last_key = reconnectKey() }) end,
    lost = function(reason) session.lost:Run(reason) end,
  })
end

--- Logs in under the player's name: first with the publisher, then with a game server from account.servers.
function session.login(name, gameServer)
  session.name, session.server = name, gameServer
  account.login(name, connect, function() session.refused:Run "ACCOUNT_IS_REFUSED" end)
end

--- Enters the world on the server by one of the entrances in the protocol, such as "WATCHTOWER". The valley's scene is already loaded.
function session.enterWorld(entrance)
  isInWorld = true
  server.send("EnterWorld", { entrance = entrances[entrance], wears = wardrobe.own() })
end

--- Has the server remove the player from the world. He stays logged in.
function session.leaveWorld()
  server.send "LeaveWorld"
end

--- Enters a new private instance of the vaults at a position. "refuge" is the respawn point, and "keeper" the boss's position; nil for no boss.
function session.enterVaults(place, refuge, keeper)
  isInWorld = true
  server.send("EnterVaults", { place = place, keeper = keeper, refuge = refuge })
end

--- Subscribes to a message of the server about the world. Messages that arrive after the player has left the scene are ignored.
function session.on(message, listener)
  server.on(message, function(received)
    if isInWorld then listener(received) end
  end)
end

function session.leave()
  account.cancelLogin()
  queue.leave()
  connection.close()
end

server.on("LoginResult", function(answer)
  local result = results[answer.result]
  if result == "OK" then
    prefs.SetString(lastSession, address() .. " " .. connection.key)
    session.accepted:Run()
  elseif result == "SERVER_IS_FULL" then
    connection.close()
    queue.join(session.server, connect)
  else
    connection.close()
    session.refused:Run(result)
  end
end)

session.on("WorldEntered", function(world) session.entered:Run(world) end)

scenes.leaving:Add(function()
  -- The server ignores a request to enter the world from a player who is still in the valley.
  if isInWorld and scenes.name == "world" then session.leaveWorld() end
  isInWorld = false
end)

return session
