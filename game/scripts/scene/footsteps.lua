-- Footstep sounds and effects by the surface that an entity walks on.

local scenes = require "scene.scenes"

--- The surface map of each scene, seen from above, and the corners of the area that it covers.
local pictures = {
  world = { path = "levels/valley_surfaces.texture", min = { 0, 0, 0 }, max = { 256, 0, 256 } },
}
pictures.login = pictures.world

local footsteps = {}

-- The load of the surface map. The reference keeps the map loaded.
local picture

function footsteps.start()
  local manager = KX.FrameworkFacade.footstepsManager
  manager:InitFootstepsInfo(require "cfg.surfaces", "boots")
  scenes.ready:Add(function(name)
    local wanted = pictures[name]
    picture = wanted and KX.AppFacade.resManager:LoadAsset(wanted.path)
    manager:InitSceneInfo(wanted, picture and picture.asset)
  end)
end

return footsteps
