-- The way from one scene to the next.

local messages = require "core.messages"

local scenes = {
  --- The scene that is shown, as the client last told.
  current = nil,
}

--- Leaves the scene for another one.
function scenes.open(name)
  KX.AppFacade.resManager:LoadLevel(name, false)
end

function scenes.start()
  messages.on("CHANGE_SCENE", scenes.open)
end

scenes.adapter = {}

function scenes.adapter.start(view)
  scenes.current = view
end

function scenes.adapter.onDestroy(view)
  if scenes.current == view then scenes.current = nil end
end

return scenes
