-- The smith's preview of a blade: rendered on a turntable with a reflecting floor, in front of the forge's wall.

local parts = require "ui.parts"

local manager = KX.AppFacade.uiManager

--- The position of the blade preview: far below the world, out of view.
local place = Vector3(0, -400, 0)

local Forge = {}
Forge.__index = Forge

--- Opens the preview of a blade. Width and height are fractions of the screen.
function Forge.open(width, height)
  local forge = setmetatable({}, Forge)
  forge.root = manager:Instantiate("GUI/prefabs/forge.prefab", false, true).Transform
  forge.root.Position = place
  -- The load operation of the background texture. This reference keeps the texture loaded.
  forge.wall = KX.AppFacade.resManager:LoadAsset "gui/forge_wall.texture"
  forge.root:GetComponent(KX.Game.UIInverted):SetBackGround(width, height, forge.wall.asset, nil, nil)
  return forge
end

--- Shows the weapon model with an id, in place of the previous blade.
function Forge:show(model)
  if self.blade then GameObject.Destroy(self.blade.GameObject) end
  self.blade = manager:Instantiate(("item/%d/prefabs/%d.prefab"):format(model, model), false, true).Transform
  self.blade:SetParent(parts.find(self.root, "Blade"), false)
end

function Forge:turn(yaw)
  self.blade.Parent.LocalEulerAngles = Vector3(0, yaw, 0)
end

--- Compiles the shaders of the blade preview while something covers the screen.
function Forge:warmUp()
  parts.get(self.root, "Eye", Camera):WarmUp()
end

function Forge:close()
  GameObject.Destroy(self.root.GameObject)
end

return Forge
