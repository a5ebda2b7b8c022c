-- Packets of the game server, by the id that the server gives them.

local readers = {}

local packets = {}

--- Takes all packets of an id. The reader gets where the body starts and its size, which hold only during the call.
function packets.on(id, reader)
  readers[id] = reader
end

--- The client calls this for every packet.
function packets.deliver(_, body, size, id)
  local reader = readers[id]
  if reader then reader(body, size) end
end

return packets
