-- A moth of light that knows the way: it circles the first lantern that is still dark, and when enough of them burn, the door of the tower.

local evening = require "game.evening"
local hero = require "game.hero"
local lanterns = require "game.lanterns"
local numbers = require "cfg.evening"
local scenes = require "scene.scenes"
local sky = require "game.sky"
local vaults = require "game.vaults"

-- How fast it flies from light to light, in metres a second, and how high its way curves, as a share of its length.
local pace, curve = 9, 0.12

-- How far it keeps from what it circles, in metres, and how long a round takes, in seconds.
local radius, round = 0.55, 3.2

-- From afar it is drawn larger, so that one sees it as a star: at least so much of its distance, in metres for its own size.
local size, least = 0.5, 0.035

-- Between these hours nobody needs it.
local morning, dusk = 5, 17

-- The height of its eyes before the door of the tower.
local above = 2

local moth = {}

-- Its object, where it flies to, from where, and since when.
local object, goal, from, since

local function findGoal()
  local hour = sky.hour()
  if hour > morning and hour < dusk then return end
  if evening.isOpen() then
    return Vector3(vaults.gate.X, hero.body.entity:GetMapHeight(vaults.gate.X, 60, vaults.gate.Z) + above, vaults.gate.Z)
  end
  for _, lantern in ipairs(numbers.lanterns) do
    if not evening.burning[lantern.id] then return lanterns.lamp(lantern.id) end
  end
end

local function findPlace()
  local length = Vector3.Distance(from, goal)
  local share = length > 0 and math.min(1, (Time.GameTime - since) * pace / length) or 1
  local angle = Time.GameTime / round * 2 * math.pi
  local place = Vector3.Lerp(from, goal, share)
  return place + Vector3(math.cos(angle) * radius, 4 * share * (1 - share) * curve * length + 0.2 * math.sin(angle * 1.7), math.sin(angle) * radius)
end

local function update()
  if not hero.body then return end
  local wanted = findGoal()
  object:SetActive(wanted ~= nil)
  if not wanted then
    goal = nil
    return
  end
  if wanted ~= goal then
    from, goal, since = goal and object.Transform.Position or wanted, wanted, Time.GameTime
  end
  local place = findPlace()
  local scale = math.max(1, Vector3.Distance(place, hero.place()) * least / size)
  object.Transform.Position, object.Transform.LocalScale = place, Vector3(scale, scale, scale)
end

function moth.start()
  scenes.ready:Add(function(name)
    if name ~= "world" then return end
    object, goal = KX.AppFacade.resManager:SpawnGameObject("moth", "effect/prefabs/moth.prefab"), nil
    OnFrame:Add(update)
  end)
  scenes.leaving:Add(function()
    if not object then return end
    OnFrame:Remove(update)
    KX.AppFacade.resManager:DespawnGameObject(object)
    object = nil
  end)
end

return moth
