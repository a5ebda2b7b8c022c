-- Messages between the client and the game server, by their names in protocol/game.proto.

local pb = require "pb"
local unsafe = require "pb.unsafe"

pb.loadfile "protocol/game.pb"

local app = KX.AppFacade
local ids = {}
local names = {}
local events = {}
local sent = 0

-- Message names by id: LOGIN_RESULT is the id of LoginResult.
for id, words in ipairs(pb.enum "game.MessageId") do
  local name = words:lower():gsub("%f[%a]%l", string.upper):gsub("_", "")
  ids[name], names[id] = id, name
end

--- Raises an error in the function that called this module if there is no message of this name.
local function check(name)
  if not ids[name] then error("the protocol has no message " .. tostring(name), 3) end
end

local server = {
  --- Whether received messages are handled. False once the connection is closed, since some may still arrive.
  isReceiving = false,

  --- Whether messages are sent. False until the connection is established: the first message must be the session key, but a moving hero
  --- reports his position at any time.
  isSending = false,
}

--- Sends a message to the server, or does nothing without an established connection.
--- @param message the fields as a table; nil for none
function server.send(name, message)
  check(name)
  if not server.isSending then return end
  sent = sent + 1
  local bytes = string.pack(">I2I4", sent & 0xFFFF, ids[name]) .. pb.encode("game." .. name, message or {})
  app.netManager:SendPackedDataReliable(bytes, #bytes)
end

--- Subscribes to a message of the server. The listener receives its fields as a table.
function server.on(name, listener)
  check(name)
  events[name] = events[name] or Event()
  events[name]:Add(listener)
end

--- Decodes a message from the server and runs its listeners. Called by the client.
--- @param body the address of the message in memory, which is only valid during the call
function server.deliver(_, body, size, id)
  local name = names[id]
  if server.isReceiving and events[name] then events[name]:Run(unsafe.decode("game." .. name, body, size)) end
end

app.instance:RegisterLuaCommand { "NET_SERVER_DATA" }

return server
