-- The others in the valley, as the server tells of them.

local server = require "net.server"
local session = require "game.session"

local figures = { "201", "204" }

-- How fast a figure makes up for what the last news were late.
local haste = 6

-- Whether the player is in the world. What was still on its way from there comes too late.
local isPresent = false

local characters = {
  --- By their ids: name, where the server last saw them, and their figures.
  all = {},

  --- Somebody comes into sight; with the character.
  came = Event(),

  --- Somebody is gone; with the id.
  left = Event(),
}

local function toVector(place)
  return Vector3(place.x, place.y, place.z)
end

local remove

local function add(news)
  -- Creatures have no figures yet.
  if (news.kind or 0) ~= 0 then return end
  remove(news.id)
  local kind = figures[news.id % #figures + 1]
  local object = Framework.ResourceManager.Instantiate(("character/%s/prefabs/%s_skeleton.prefab"):format(kind, kind))
  local character = { id = news.id, name = news.name, position = toVector(news.place), yaw = news.place.yaw, speed = news.speed, object = object }
  object.Transform.Position = character.position
  object.Transform.EulerAngles = Vector3(0, character.yaw, 0)
  character.animator = object:GetComponent(Animator)
  characters.all[news.id] = character
  characters.came:Run(character)
end

function remove(id)
  local character = characters.all[id]
  if not character then return end
  characters.left:Run(id)
  characters.all[id] = nil
  if alive(character.object) then GameObject.Destroy(character.object) end
end

--- Forgets everybody, since the player leaves.
function characters.clear()
  isPresent = false
  for id in pairs(characters.all) do remove(id) end
end

local function onMove(news)
  local character = characters.all[news.character]
  if not character then return end
  character.position, character.yaw, character.speed = toVector(news.place), news.place.yaw, news.speed or 0
end

--- Lets the figures follow the news softly.
local function update(seconds)
  local share = math.min(1, haste * seconds)
  for _, character in pairs(characters.all) do
    local transform = character.object.Transform
    transform.Position = Vector3.Lerp(transform.Position, character.position, share)
    local yaw = transform.EulerAngles.Y
    local turn = (character.yaw - yaw + 540) % 360 - 180
    transform.EulerAngles = Vector3(0, yaw + turn * share, 0)
    character.animator:SetBool("moving", character.speed > 0.25)
    character.animator:SetFloat("speed", character.speed)
  end
end

function characters.start()
  session.entered:Add(function(world)
    characters.clear()
    isPresent = true
    for _, character in ipairs(world.near) do add(character) end
  end)
  server.on("Appear", function(news)
    if isPresent then add(news.character) end
  end)
  server.on("Leave", function(news) remove(news.character) end)
  server.on("Move", onMove)
  server.on("Stop", onMove)
  OnFrame:Add(update)
end

return characters
