-- The player's stay on a server, from the login to the farewell.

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
  --- Who plays, and where.
  name = nil,
  place = nil,

  --- The server lets the player in.
  accepted = Event(),

  --- It does not; with the reason, such as "NAME_IS_TAKEN".
  refused = Event(),

  --- The player stands in the world; with what the server tells of it.
  entered = Event(),

  --- The connection is gone or never came about; with the reason, as net/connection.lua gives it.
  lost = Event(),
}

-- Whether the player has asked to come into the world, and hasn't left the scene since.
local isInWorld = false

-- The address of the server that last accepted the player, with the key of that connection. It is stored, so that the player gets his
-- items back also after he has quit. Other servers don't get the key.
local prefs, lastSession = KX.Utility.PrefsUtil, "VELMORA_SESSION"

local function address()
  return session.place.ip .. ":" .. session.place.port
end

local function lastKey()
  local known, key = prefs.GetString(lastSession, ""):match "^(%S+) (%S+)$"
  return known == address() and key or nil
end

local function connect()
  connection.open(session.place.ip, session.place.port, {
    opened = function() server.send("Login", { name = session.name, last_key = lastKey() }) end,
    lost = function(reason) session.lost:Run(reason) end,
  })
end

--- Logs in with the publisher first, then with the server.
function session.login(name, place)
  session.name, session.place = name, place
  account.login(name, connect, function() session.refused:Run "ACCOUNT_IS_REFUSED" end)
end

--- Comes into the world by one of the entrances that the protocol names, such as "WATCHTOWER".
function session.enterWorld(entrance)
  isInWorld = true
  server.send("EnterWorld", { entrance = entrances[entrance], wears = wardrobe.own() })
end

--- Is on the server, but out of everybody's sight.
function session.leaveWorld()
  server.send "LeaveWorld"
end

--- Is alone in the vaults; with where the player stands, where one comes to who gives up, and where the keeper stands if he is in sight.
function session.enterVaults(place, refuge, keeper)
  isInWorld = true
  server.send("EnterVaults", { place = place, keeper = keeper, refuge = refuge })
end

--- Listens to what the server tells of the world. What is still on its way when the player leaves comes too late.
function session.on(message, listener)
  server.on(message, function(news)
    if isInWorld then listener(news) end
  end)
end

function session.leave()
  account.forget()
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
    queue.join(session.place, connect)
  else
    connection.close()
    session.refused:Run(result)
  end
end)

session.on("WorldEntered", function(world) session.entered:Run(world) end)

scenes.leaving:Add(function() isInWorld = false end)

return session
