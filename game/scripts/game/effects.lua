-- Shows what skills and blows look like, as cfg/looks.lua says.

local looks = require "cfg.looks"
local scenes = require "scene.scenes"
local skills = require "game.skills"

local areas = KX.Utility.SkillUtility
local circle, sector = 1, 3

-- The "mountType" of what is played where a skill is aimed at.
local inWorld = 4

-- Nobody could heed the warning of a skill that strikes sooner, in seconds.
local warning = 0.8

local effects = {
  --- So far before his foe comes down who is carried to him.
  gap = 0.8,
}

-- Each play has a number of its own.
local played = 0

--- Tells an effect about somebody's weapon.
local function weaponOf(body)
  local worn = body.weaponsInfo and body.weaponsInfo[1]
  local id = worn and worn.modelId or 401
  return { modelId = id, path = string.format("item/%d/prefabs/%d.prefab", id, id), weaponScale = 1.2, isAsync = false }
end

--- Lets somebody leave ghosts behind.
local function haunt(body)
  local figure = body.entity.modelView.modelRoot.GameObject
  local ghosts = figure:GetComponent(KX.Game.GhostShadow)
  if not ghosts then
    ghosts = figure:AddComponent(KX.Game.GhostShadow)
    ghosts.isAddCharacterAlphaCtrl, ghosts.shaderName = true, "SRP/Charactor/Ghost"
    ghosts.nextCreateIntervalTime, ghosts.lifeTime = 0.07, 0.4
  end
  ghosts:Open()
  body.ghosts = ghosts
end

--- Plays one look on somebody; with whom it is meant for, if anybody, the place it is aimed at, and its seconds if it has none of its own.
function effects.show(look, body, target, place, duration)
  if not look or not body.entity then return end
  look.__index = look
  played = played + 1
  local at = target and target.entity
  body.entity:PlayEffect(look.effect, setmetatable({
    instanceId = played,
    zhangxinleiInfo = { start = body.entity, target = at ~= body.entity and at or nil },
    EffectSelfMoveBaseTarget = at,
    youhunInfo = { target = at },
    bezierPathInfo = { targetPos = place },
    flyTarget = at and at.positionAgent,
    pilihuixuanzhanInfo = look.wields and weaponOf(body) or nil,
    position = look.mountType == inWorld and place and { place.x, place.y, place.z } or nil,
    duration = duration,
  }, look))
end

--- Shows on the ground whom a creature's skill will strike.
local function warn(skill, body, place)
  local isBefore = skill.cone > 0 and skill.cone < 360
  local radius = skill.radius > 0 and skill.radius or skill.cone > 0 and skill.reach
  if not radius or skill.after < warning then return end
  if skill.cone == 360 then place = body.entity:GetClientPos(); place = { x = place.X, y = place.Y, z = place.Z } end
  effects.show(isBefore and looks.marks.before or looks.marks.around, body, nil, place, skill.after)
  local mark = body.entity and body.entity:GetEffect(played)
  if not mark then return end
  areas.SetAreaPositionRotateScale(isBefore and sector or circle, mark.GameObject, radius, skill.cone)
  if not isBefore then mark.Position = Vector3(place.x, place.y + 0.15, place.z) end
end

-- So high above the ground are those hit who have no body of their own, such as one of a swarm.
local low = 0.35

--- Stands where a skill is aimed at, for so many seconds: effects fly to somebody.
local function standIn(skill, body, place, seconds)
  local mark = GameObject("aim"):AddComponent(KX.Entites.Entity)
  mark.positionAgent = mark.Transform
  local yaw, ahead, above = math.rad(place.yaw), 0, low
  if skill.carries then ahead, above = effects.gap, 0 end
  local x, z = place.x + math.sin(yaw) * ahead, place.z + math.cos(yaw) * ahead
  mark.Transform.Position = Vector3(x, body.entity:GetMapHeight(x, place.y, z) + above, z)
  mark:StartRoutine(function()
    coroutine.yield(WaitSeconds(seconds))
    GameObject.Destroy(mark.GameObject)
  end)
  return { entity = mark }
end

--- Somebody begins a skill, perhaps at nobody.
function effects.cast(skill, body, target, place)
  body.firstEffect = played + 1
  if body.kind then warn(skill, body, place) end
  body.lastEffect = played
  local look = looks.skills[skill.name]
  if not look then return end
  target = target or standIn(skill, body, place, (look.cast.delay or 0) + look.cast.duration)
  effects.show(look.cast, body, target, place)
  body.lastEffect = played
  if look.cast.ghosts then haunt(body) end
end

--- Stops all effects of the last skill of an entity, also those that still wait for their delay.
function effects.cancel(body)
  for id = body.firstEffect or 1, body.lastEffect or 0 do body.entity:StopEffectById(id) end
end

--- Somebody is at rest again after a skill.
function effects.over(body)
  if body.ghosts and alive(body.ghosts) then body.ghosts:Close() end
end

--- A skill strikes somebody, or heals him.
function effects.hit(skill, body, by)
  if not skill or skill.harm > 0 then effects.show(by and by.kind and looks.blow.foe or looks.blow.friend, body) end
  local look = skill and looks.skills[skill.name]
  if look then effects.show(look.hit, body, by) end
end

--- A lantern begins to burn, at a place.
function effects.light(body, place)
  effects.show(looks.lantern, body, nil, { x = place.X, y = place.Y, z = place.Z })
end

--- A creature begins to fight in another way.
function effects.rouse(body)
  effects.show(looks.rouse, body)
end

-- ---- Before anybody looks ----

local resources = KX.AppFacade.resManager

-- What is shown to the camera of a covered world.
local samples

local function take(name, path) return resources:SpawnGameObject(name, "effect/prefabs/" .. path .. ".prefab") end

--- All that a fight may show: what is worn, what blows look like, and what creatures do; and the flash of a lantern.
local function listFights()
  local all = { looks.lantern, looks.blow.friend, looks.blow.foe, looks.marks.around, looks.marks.before, looks.rouse }
  local function add(skill)
    all[#all + 1] = skill.cast
    all[#all + 1] = skill.hit
  end
  for _, name in ipairs(skills.worn) do add(looks.skills[name]) end
  for _, skill in pairs(looks.skills) do
    -- Only what players learn is told in a sentence.
    if not skill.sentence then add(skill) end
  end
  return all
end

--- A first picture with each way of painting takes long, and so does the first copy of an effect: neither is to stop a fight.
scenes.covered:Add(function(camera)
  if scenes.name ~= "world" and scenes.name ~= "vaults" then return end
  samples = take("samples", "samples")
  samples.Transform:SetParent(camera.Transform, false)
  samples.Transform.LocalPosition = Vector3(0, 0, 4)
  for _, look in ipairs(listFights()) do resources:DespawnGameObject(take(look.effect, look.path)) end
end)

scenes.ready:Add(function()
  if samples and alive(samples) then resources:DespawnGameObject(samples) end
  samples = nil
end)

return effects
