-- The queue in front of a full server. The publisher's services keep it.

local messages = require "core.messages"

local game = KX.AppFacade.gameManager

local queue = {
  --- The player moves up; with the place in the queue, and the seconds that it may take.
  moved = Event(),

  --- The same two numbers as they were last; nil while nobody waits.
  place = nil,
  seconds = nil,
}

-- What follows once there is room; nil when nobody waits.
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

-- Also when the queue ended without a place: the server has the last word.
messages.on("SDK_QUEUE_SERVER_FINISH", function()
  local action = onRoom
  onRoom, queue.place = nil, nil
  if action then action() end
end)

return queue
