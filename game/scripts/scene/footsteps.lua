-- Footstep sounds and effects by the surface that an entity walks on.

local scenes = require "scene.scenes"

--- The surface maps by scene: an image of the land seen from above, and the corners of the area that it covers.
local surfaceMaps = {
  world = { path = "levels/valley_surfaces.texture", min = { 0, 0, 0 }, max = { 256, 0, 256 } },
}
surfaceMaps.login = surfaceMaps.world

local footsteps = {}

-- The load operation of the surface map. This reference keeps the map loaded.
local surfaceMap

function footsteps.start()
  local manager = KX.FrameworkFacade.footstepsManager
  manager:InitFootstepsInfo(require "cfg.surfaces", "boots")
  scenes.ready:Add(function(name)
    local wanted = surfaceMaps[name]
    surfaceMap = wanted and KX.AppFacade.resManager:LoadAsset(wanted.path)
    manager:InitSceneInfo(wanted, surfaceMap and surfaceMap.asset)
  end)
end

return footsteps
