-- Birds that fly along paths over the lake. The paths are drawn in makers/freewalk.scene and exported to data/animalsPath.

local scenes = require "scene.scenes"
local ways = require "data.animalsPath.animals_bird_path"

local birds = {}

--- Spawns a bird that follows a path. The fields are those of the path component.
local function fly(way)
  local path = Framework.ResourceManager.Instantiate("things/" .. way.id .. ".prefab"):AddComponent(Addons.Tweens.PathAnimation)
  for name, value in pairs(way) do
    if name ~= "key" then
      if type(path[name]) == "boolean" then value = value == 1 end
      path[name] = value
    end
  end
  path:Play()
end

function birds.start()
  scenes.covered:Add(function()
    -- That scene has its own birds, on the paths being edited.
    if scenes.surroundings[scenes.name] ~= "valley" or scenes.name == "freewalk" then return end
    for _, way in ipairs(ways) do fly(way) end
  end)
end

return birds
