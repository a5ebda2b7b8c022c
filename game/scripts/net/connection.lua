-- The connection to a game server: opened, kept alive, and missed when it is lost.

local pb = require "pb"
local messages = require "core.messages"
local server = require "net.server"
local session_key = require "net.session_key"

local reasons = pb.enum "game.Kick.Reason"
local pingInterval = 5

-- How long a server may take to answer the first time, and later on. It forgets players sooner than that, so that their names are free again.
local firstPatience, patience = 5, 20

local connection = {
  --- Over TCP, or over reliable UDP.
  usesTcp = true,

  --- The key of the session: only this game and the server know it.
  key = nil,
}

-- Whoever wants to know of the connection; nil when there is none.
local owner

-- Why the connection can't go on. It ends in the next frame, when the server's last messages have been read.
local problem

local isOpen, hasAnswered, lastPing, lastAnswer

--- Sets out for a server. Calls opened of the new owner when it is there, and lost when it is gone or can't be reached, with the
--- reason: "UNREACHABLE", "LOST", or what the server gave as its own, such as "TOO_MANY_MESSAGES".
function connection.open(address, port, newOwner)
  owner, problem, isOpen, hasAnswered, lastAnswer = newOwner, nil, false, false, Time.RealTime
  server.isHeard = true
  KX.AppFacade.netManager:ConnectServer(address, port, connection.usesTcp)
end

--- Leaves the server. Nobody is told.
function connection.close()
  owner = nil
  server.isHeard = false
  KX.AppFacade.netManager:ClosePeer()
end

local function ping()
  lastPing = Time.RealTime
  server.send("Ping")
end

messages.on("NET_CONNECTED", function()
  connection.key = session_key.create()
  server.send("SessionKey", { key = connection.key })
  KX.AppFacade.netManager:SetAesPriviteKey(connection.key)
  isOpen, lastAnswer = true, Time.RealTime
  ping()
  owner.opened()
end)

messages.on("NET_DISCONNECTED", function()
  problem = problem or "LOST"
end)

server.on("Kick", function(kick)
  problem = reasons[kick.reason]
end)

server.on("Ping", function()
  hasAnswered, lastAnswer = true, Time.RealTime
end)

OnFrame:Add(function()
  if not owner then return end
  local now = Time.RealTime
  local silence = now - lastAnswer
  if not hasAnswered and (silence > firstPatience or KX.AppFacade.netManager:HasFailed()) then problem = problem or "UNREACHABLE" end
  if silence > patience then problem = problem or "LOST" end
  if problem then
    local last = owner
    connection.close()
    last.lost(problem)
  elseif isOpen and now - lastPing > pingInterval then
    ping()
  end
end)

return connection
