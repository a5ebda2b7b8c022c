-- The connection to a game server: opens it, keeps it alive by heartbeats (pings), and detects its loss.

local pb = require "pb"
local messages = require "core.messages"
local server = require "net.server"
local session_key = require "net.session_key"

local reasons = pb.enum "game.Kick.Reason"
local pingInterval = 5

-- Seconds without an answer after which the connection counts as lost: before the server's first answer, and later. The second value is
-- longer than the server's own timeout. So the server has freed the player's name when he logs in again.
local connectTimeout, timeout = 5, 20

local connection = {
  --- Whether to connect over TCP instead of reliable UDP.
  usesTcp = true,

  --- The session's encryption key, known only to this client and the server.
  key = nil,
}

-- The table with the callbacks "opened" and "lost"; nil without a connection.
local owner

-- Why the connection has ended; nil while it hasn't. Only reported in the next frame, since a Kick message with the real reason may follow.
local problem

local isOpen, hasAnswered, lastPing, lastAnswer

-- The round-trip time of the last heartbeat, and the one that is sent to the server: the smaller of the last two, since a long frame, for
-- example while a scene is loading, delays an answer. In seconds; nil before the first answer.
local lastRoundTripTime, roundTripTime

--- Connects to a server. Calls newOwner.opened when connected, and newOwner.lost when the connection is lost or fails, with the
--- reason: "UNREACHABLE", "LOST", or the one that the server sent, such as "TOO_MANY_MESSAGES".
function connection.open(address, port, newOwner)
  owner, problem, isOpen, hasAnswered, lastAnswer, lastRoundTripTime = newOwner, nil, false, false, Time.RealTime, nil
  server.isReceiving, server.isSending = true, false
  KX.AppFacade.netManager:ConnectServer(address, port, connection.usesTcp)
end

--- Disconnects from the server, without a callback.
function connection.close()
  owner = nil
  server.isReceiving, server.isSending = false, false
  KX.AppFacade.netManager:ClosePeer()
end

local function ping()
  lastPing = Time.RealTime
  server.send("Ping", { round_trip_time = roundTripTime })
end

messages.on("NET_CONNECTED", function()
  connection.key, server.isSending = session_key.create(), true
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
  local isFirst = not hasAnswered
  hasAnswered, lastAnswer = true, Time.RealTime
  local time = lastAnswer - lastPing
  lastRoundTripTime, roundTripTime = time, math.min(time, lastRoundTripTime or time)
  -- Sends the round-trip time to the server at once, instead of with the next regular heartbeat.
  if isFirst then ping() end
end)

OnFrame:Add(function()
  if not owner then return end
  local now = Time.RealTime
  local silence = now - lastAnswer
  if not hasAnswered and (silence > connectTimeout or KX.AppFacade.netManager:HasFailed()) then problem = problem or "UNREACHABLE" end
  if silence > timeout then problem = problem or "LOST" end
  if problem then
    local last = owner
    connection.close()
    last.lost(problem)
  elseif isOpen and now - lastPing > pingInterval then
    ping()
  end
end)

return connection
