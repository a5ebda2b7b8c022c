-- Finds objects that a scene or template must contain, by name. A missing one is an error that names it; to ask whether there is one, use
-- GameObject.Find and Transform:Find.

local objects = {}

--- Returns the transform of an active object in the loaded scenes.
function objects.find(name)
  local object = GameObject.Find(name) or error("the scene has no object " .. name, 2)
  return object.Transform
end

--- Returns the transform of a child object, such as "Flame/Light".
--- @param parent the object above it, or one of its components
function objects.child(parent, path)
  return parent.Transform:Find(path) or error(parent.Name .. " has no child object " .. path, 2)
end

return objects
