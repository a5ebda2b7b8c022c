-- Birds over the lake. Their ways are drawn in makers/freewalk.scene and written from there into data/animalsPath.

local scenes = require "scene.scenes"
local ways = require "data.animalsPath.animals_bird_path"

local birds = {}

--- Sends a bird along a way, whose settings are those of the path that was drawn.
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
    -- There they fly as they are drawn.
    if scenes.surroundings[scenes.name] ~= "valley" or scenes.name == "freewalk" then return end
    for _, way in ipairs(ways) do fly(way) end
  end)
end

return birds
