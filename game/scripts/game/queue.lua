-- The queue for a full server, managed by the publisher's services.

local messages = require "core.messages"

local game = KX.AppFacade.gameManager

local queue = {
  --- Raised when the queue moves; with the player's position in it and the estimated waiting time in seconds.
  moved = Event(),

  --- The last known position and waiting time; nil when not in a queue.
  place = nil,
  seconds = nil,
}

-- Called at the end of the queue; nil when not in one.
local onRoom

function queue.join(server, action)
  onRoom = action
  game:JoinQueueServer(tostring(server.sid), "")
end

function queue.leave()
  if onRoom then game:ExitQueueServer() end
  onRoom, queue.place = nil, nil
end

messages.on("SDK_QUEUE_SERVER_DATA", function(json)
  if not onRoom then return end
  queue.place, queue.seconds = tonumber(json:match '"curPosition":(%d+)'), tonumber(json:match '"estimatedTime":(%d+)')
  queue.moved:Run(queue.place, queue.seconds)
end)

-- Also called when the queue ends without a free place: the game server decides about the login.
messages.on("SDK_QUEUE_SERVER_FINISH", function()
  local action = onRoom
  onRoom, queue.place = nil, nil
  if action then action() end
end)

return queue
