-- Birds that fly along paths over the lake. The paths are drawn in makers/freewalk.scene and exported to data/animalsPath.

local scenes = require "scene.scenes"
local paths = require "data.animalsPath.animals_bird_path"

local birds = {}

--- Spawns a bird that flies along a path. The path's fields are those of the client's component PathAnimation.
local function fly(path)
  local animation = Framework.ResourceManager.Instantiate("things/" .. path.id .. ".prefab"):AddComponent(Addons.Tweens.PathAnimation)
  for name, value in pairs(path) do
    if name ~= "key" then
      if type(animation[name]) == "boolean" then value = value == 1 end
      animation[name] = value
    end
  end
  animation:Play()
end

function birds.start()
  scenes.covered:Add(function()
    -- That scene has its own birds, on the paths being edited.
    if scenes.surroundings[scenes.name] ~= "valley" or scenes.name == "freewalk" then return end
    for _, path in ipairs(paths) do fly(path) end
  end)
end

return birds
