-- The queue in front of a full server. The publisher's services keep it.

local messages = require "core.messages"

local game = KX.AppFacade.gameManager

local queue = {
  --- The player moves up; with the place in the queue, and the seconds that it may take.
  moved = Event(),
}

-- What follows once there is room; nil when nobody waits.
local onRoom

function queue.join(server, action)
  onRoom = action
  game:JoinQueueServer(tostring(server.sid), "")
end

function queue.leave()
  if onRoom then game:ExitQueueServer() end
  onRoom = nil
end

messages.on("SDK_QUEUE_SERVER_DATA", function(json)
  if onRoom then queue.moved:Run(tonumber(json:match '"curPosition":(%d+)'), tonumber(json:match '"estimatedTime":(%d+)')) end
end)

-- Also when the queue ended without a place: the server has the last word.
messages.on("SDK_QUEUE_SERVER_FINISH", function()
  local action = onRoom
  onRoom = nil
  if action then action() end
end)

return queue
