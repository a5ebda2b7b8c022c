-- What the game and its server tell each other: the messages of protocol/game.proto, by name.

local pb = require "pb"
local unsafe = require "pb.unsafe"

pb.loadfile "protocol/game.pb"

local app = KX.AppFacade
local ids = {}
local names = {}
local events = {}
local sent = 0

-- The id of LoginResult is called LOGIN_RESULT.
for id, words in ipairs(pb.enum "game.MessageId") do
  local name = words:lower():gsub("%f[%a]%l", string.upper):gsub("_", "")
  ids[name], names[id] = id, name
end

local server = {
  --- False once the connection is closed: what was still on its way then comes too late.
  isHeard = false,
}

--- Tells the server something. Goes nowhere when there is no connection.
function server.send(name, message)
  sent = sent + 1
  local bytes = string.pack(">I2I4", sent & 0xFFFF, ids[name]) .. pb.encode("game." .. name, message or {})
  app.netManager:SendPackedDataReliable(bytes, #bytes)
end

--- Listens to a message of the server.
function server.on(name, listener)
  if not ids[name] then error("the protocol has no message " .. name, 2) end
  events[name] = events[name] or Event()
  events[name]:Add(listener)
end

--- The client calls this for every message of the server. It is to be read where it lies, and only during the call.
function server.deliver(_, body, size, id)
  local name = names[id]
  if server.isHeard and events[name] then events[name]:Run(unsafe.decode("game." .. name, body, size)) end
end

app.instance:RegisterLuaCommand { "NET_SERVER_DATA" }

return server
