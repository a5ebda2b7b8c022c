-- The way from one scene to the next.

local messages = require "core.messages"

local scenes = {
  --- The scene that is shown, as the client last told.
  current = nil,

  --- The name of the scene that was opened last.
  name = nil,
}

--- Scenes that others bring along, to be seen around them.
local surroundings = {
  login = { "valley", "valley_hamlet", "valley_woods", "valley_shore", "valley_ruin", "valley_folk" },
  valley_walk = { "valley", "valley_hamlet", "valley_woods", "valley_shore", "valley_ruin", "valley_folk" },
}

--- Leaves the scene for another one.
function scenes.open(name)
  scenes.name = name
  KX.AppFacade.resManager:LoadLevel(name, false)
end

function scenes.start()
  messages.on("CHANGE_SCENE", scenes.open)
end

scenes.adapter = {}

function scenes.adapter.start(view)
  scenes.current = view
  for _, name in ipairs(surroundings[scenes.name] or {}) do KX.AppFacade.resManager:LoadLevel(name, true) end
end

function scenes.adapter.onDestroy(view)
  if scenes.current == view then scenes.current = nil end
end

return scenes
