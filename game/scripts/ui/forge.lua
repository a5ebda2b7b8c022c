-- The picture in which the smith shows a blade: it turns on a floor that mirrors it, before the wall of his forge.

local manager = KX.AppFacade.uiManager

--- Out of everybody's sight.
local place = Vector3(0, -400, 0)

local Forge = {}
Forge.__index = Forge

--- Puts it up, with its share of the screen.
function Forge.open(width, height)
  local forge = setmetatable({}, Forge)
  forge.root = manager:Instantiate("GUI/prefabs/forge.prefab", false, true).Transform
  forge.root.Position = place
  -- The load of the picture behind the blade, which stays as long as somebody holds it.
  forge.wall = KX.AppFacade.resManager:LoadAsset "gui/forge_wall.texture"
  forge.root:GetComponent(KX.Game.UIInverted):SetBackGround(width, height, forge.wall.asset, nil, nil)
  return forge
end

--- Shows another blade, by the number of its model.
function Forge:show(model)
  if self.blade then GameObject.Destroy(self.blade.GameObject) end
  self.blade = manager:Instantiate(("item/%d/prefabs/%d.prefab"):format(model, model), false, true).Transform
  self.blade:SetParent(self.root:Find "Blade", false)
end

function Forge:turn(yaw)
  self.blade.Parent.LocalEulerAngles = Vector3(0, yaw, 0)
end

--- Has the device get ready for it, while something covers the screen.
function Forge:warmUp()
  self.root:Find("Eye"):GetComponent(Camera):WarmUp()
end

function Forge:close()
  GameObject.Destroy(self.root.GameObject)
end

return Forge
