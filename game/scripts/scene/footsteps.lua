-- Lets steps sound as the ground does that they fall on.

local scenes = require "scene.scenes"

--- The ground of each scene from above, and the corners of the picture on the land.
local pictures = {
  world = { path = "levels/valley_surfaces.texture", min = { 0, 0, 0 }, max = { 256, 0, 256 } },
}
pictures.login = pictures.world

local footsteps = {}

-- The load of the picture, which stays as long as somebody holds it.
local picture

function footsteps.start()
  local manager = KX.FrameworkFacade.footstepsManager
  manager:InitFootstepsInfo(require "cfg.grounds", "boots")
  scenes.ready:Add(function(name)
    local wanted = pictures[name]
    picture = wanted and KX.AppFacade.resManager:LoadAsset(wanted.path)
    manager:InitSceneInfo(wanted, picture and picture.asset)
  end)
end

return footsteps
