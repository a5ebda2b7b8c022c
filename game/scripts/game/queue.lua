-- The queue for a full server, managed by the publisher's services.

local messages = require "core.messages"

local game = KX.AppFacade.gameManager

local queue = {
  --- Raised when the queue for the server moves; with the player's position in it and the estimated waiting time in seconds.
  moved = Event(),

  --- The player's last known position in the queue for the server; nil before the first report and outside of a queue.
  position = nil,

  --- The last estimate of the waiting time for the server, in seconds.
  seconds = nil,
}

-- Called without arguments when the queue ends, even without a free place, but not when the player leaves it. Nil when not in a queue.
local onFinished

function queue.join(server, action)
  onFinished = action
  game:JoinQueueServer(tostring(server.sid), "")
end

function queue.leave()
  if onFinished then game:ExitQueueServer() end
  onFinished, queue.position = nil, nil
end

messages.on("SDK_QUEUE_SERVER_DATA", function(json)
  if not onFinished then return end
  queue.position, queue.seconds = tonumber(json:match '"curPosition":(%d+)'), tonumber(json:match '"estimatedTime":(%d+)')
  queue.moved:Run(queue.position, queue.seconds)
end)

-- Also called when the queue ends without a free place: the game server decides about the login.
messages.on("SDK_QUEUE_SERVER_FINISH", function()
  local action = onFinished
  onFinished, queue.position = nil, nil
  if action then action() end
end)

return queue
