-- Plays the effects of skills and hits, as described in cfg/looks.lua.

local looks = require "cfg.looks"
local scenes = require "scene.scenes"
local skills = require "game.skills"
local slopes = require "game.slopes"

local areas = KX.Utility.SkillUtility
local circle, sector = 1, 3

-- The "mountType" of effects that play at a given position instead of on an entity.
local worldMount = 4

-- The area of a skill that hits sooner than this, in seconds, isn't marked: players could not react in time.
local minWarningTime = 0.8

local effects = {
  --- The distance to the target, in metres, at which a leap ends.
  leapGap = 1.5,
}

-- The id of the last effect played; each one has the next number.
local lastEffectId = 0

--- Returns the parameters for a copy of an entity's weapon, which some effects show.
local function weaponOf(body)
  local worn = body.weaponsInfo and body.weaponsInfo[1]
  local id = worn and worn.modelId or 401
  return { modelId = id, path = string.format("item/%d/prefabs/%d.prefab", id, id), weaponScale = 1.2, isAsync = false }
end

--- Adds afterimages to an entity.
local function addAfterimages(body)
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

--- Returns the rotation of an object that lies on the ground around a position, up to a radius in metres.
local function lieAround(entity, x, y, z, yaw, radius)
  return slopes.anglesOf(yaw, slopes.around(entity, x, y, z, yaw, radius), slopes.around(entity, x, y, z, yaw + 90, radius))
end

--- Returns the rotation of an effect that runs ahead over the ground, up to a distance in metres. It never leads into the ground.
local function runAhead(entity, x, y, z, yaw, distance)
  local ahead = -1
  for i = 1, 3 do ahead = math.max(ahead, slopes.towards(entity, x, y, z, yaw, distance * i / 3)) end
  return slopes.anglesOf(yaw, ahead, slopes.towards(entity, x, y, z, yaw + 90, 2))
end

--- Returns the rotation of an effect that follows the slope of the ground; nil for all others.
local function rotationOf(look, entity, place)
  local x, y, z, yaw = entity:GetCurrentPositionXYZ()
  if look.runs then return runAhead(entity, x, y, z, yaw, look.runs) end
  if look.mountType == worldMount and place then x, y, z = place.x, place.y, place.z end
  return look.spreads and lieAround(entity, x, y, z, yaw, look.spreads)
end

--- Returns the position of an effect: in the world, or relative to its caster if it lies on the ground before him; nil for all others.
local function positionOf(look, entity, place)
  if look.mountType == worldMount then return place and { place.x, place.y, place.z } end
  if not look.spreads or not look.position then return end
  local x, y, z, yaw = entity:GetCurrentPositionXYZ()
  local aside, above, ahead = table.unpack(look.position)
  return { aside, above + slopes.towards(entity, x, y, z, yaw, ahead) * ahead, ahead }
end

--- Plays an effect of cfg/looks.lua on an entity, with an optional target and position. A given duration, in seconds, replaces the effect's
--- own.
function effects.show(look, body, target, place, duration)
  if not look or not body.entity then return end
  look.__index = look
  lastEffectId = lastEffectId + 1
  local at = target and target.entity
  body.entity:PlayEffect(look.effect, setmetatable({
    instanceId = lastEffectId,
    zhangxinleiInfo = { start = body.entity, target = at ~= body.entity and at or nil },
    EffectSelfMoveBaseTarget = at,
    youhunInfo = { target = at },
    bezierPathInfo = { targetPos = place },
    flyTarget = at and at.positionAgent,
    pilihuixuanzhanInfo = look.wields and weaponOf(body) or nil,
    position = positionOf(look, body.entity, place),
    rotation = rotationOf(look, body.entity, place),
    duration = duration,
  }, look))
end

--- Marks the area of a creature's skill on the ground until the skill hits, if players have time to react.
local function showWarningArea(skill, body, place)
  local isBefore = skill.cone > 0 and skill.cone < 360
  local radius = skill.radius > 0 and skill.radius or skill.cone > 0 and skill.range
  if not radius or skill.hitDelay < minWarningTime then return end
  if skill.cone == 360 then place = body.entity:GetClientPos(); place = { x = place.X, y = place.Y, z = place.Z } end
  effects.show(isBefore and looks.marks.before or looks.marks.around, body, nil, place, skill.hitDelay)
  local mark = body.entity and body.entity:GetEffect(lastEffectId)
  if not mark then return end
  areas.SetAreaPositionRotateScale(isBefore and sector or circle, mark.GameObject, radius, skill.cone)
  if not isBefore then mark.Position = Vector3(place.x, place.y + 0.15, place.z) end
  local at, yaw = mark.Position, mark.EulerAngles.Y
  mark.EulerAngles = Vector3(table.unpack(lieAround(body.entity, at.X, at.Y, at.Z, yaw, radius)))
end

-- The height above the ground, in metres, to which effects fly without a target entity, for example to a member of a swarm.
local swarmHitHeight = 0.35

--- Returns an invisible target at the position of a skill, for effects that need an entity to fly to. It is destroyed after some seconds.
local function createAnchor(skill, body, place, seconds)
  local mark = GameObject("aim"):AddComponent(KX.Entites.Entity)
  mark.positionAgent = mark.Transform
  local yaw, ahead, above = math.rad(place.yaw), 0, swarmHitHeight
  if skill.movesUser then ahead, above = effects.leapGap, 0 end
  local x, z = place.x + math.sin(yaw) * ahead, place.z + math.cos(yaw) * ahead
  mark.Transform.Position = Vector3(x, body.entity:GetMapHeight(x, place.y, z) + above, z)
  mark:StartRoutine(function()
    coroutine.yield(WaitSeconds(seconds))
    GameObject.Destroy(mark.GameObject)
  end)
  return { entity = mark }
end

--- Plays the effects of a skill when its cast begins. Without a target, they fly to the place.
function effects.cast(skill, body, target, place)
  body.firstEffect = lastEffectId + 1
  if body.kind then showWarningArea(skill, body, place) end
  body.lastEffect = lastEffectId
  local look = looks.skills[skill.name]
  if not look then return end
  target = target or createAnchor(skill, body, place, (look.cast.delay or 0) + look.cast.duration)
  effects.show(look.cast, body, target, place)
  body.lastEffect = lastEffectId
  if look.cast.ghosts then addAfterimages(body) end
end

--- Stops the effects of an entity's last cast, also those that still wait for their delay.
function effects.cancel(body)
  for id = body.firstEffect or 1, body.lastEffect or 0 do body.entity:StopEffectById(id) end
end

--- Ends the afterimages of an entity, if it has any.
function effects.endAfterimages(body)
  if body.ghosts and alive(body.ghosts) then body.ghosts:Close() end
end

--- Plays the effects of a hit or of healing on an entity. The skill and the attacker may be nil.
function effects.hit(skill, body, by)
  if not skill or skill.damage > 0 then effects.show(by and by.kind and looks.blow.foe or looks.blow.friend, body) end
  local look = skill and looks.skills[skill.name]
  if look then effects.show(look.hit, body, by) end
end

--- Plays the effect of lighting a lantern at a position, as an effect of the given entity.
function effects.light(body, place)
  effects.show(looks.lantern, body, nil, { x = place.X, y = place.Y, z = place.Z })
end

--- Plays the effect of a boss entering its next phase.
function effects.showPhaseChange(body)
  effects.show(looks.rouse, body)
end

-- ---- Warm-up behind the loading screen ----

local resources = KX.AppFacade.resManager

-- An object with a sample of each effect shader. It is in front of the camera while the screen is covered, so that the shaders are compiled
-- before a fight. Nil at other times.
local samples

local function prefabOf(look) return "effect/prefabs/" .. look.path .. ".prefab" end

--- Creates the first copy of an effect, which takes longer than later ones, and returns it to the pool.
local function warmUp(look) resources:DespawnGameObject(resources:SpawnGameObject(look.effect, prefabOf(look))) end

--- Adds the effects of a skill to a list.
local function addEffects(all, skill)
  all[#all + 1] = skill.cast
  all[#all + 1] = skill.hit
end

--- Returns the effects that a fight may need at once: those of the equipped skills, of hits and of creatures, and that of lighting a lantern.
--- The second result has the effects of the players' other skills.
local function listCombatEffects()
  local all = { looks.lantern, looks.blow.friend, looks.blow.foe, looks.marks.around, looks.marks.before, looks.rouse }
  local others, isEquipped = {}, {}
  for _, name in ipairs(skills.equipped) do isEquipped[name] = true end
  for name, skill in pairs(looks.skills) do
    -- Only the players' skills have a description.
    addEffects(skill.sentence and not isEquipped[name] and others or all, skill)
  end
  return all, others
end

local function hasFights() return scenes.name == "world" or scenes.name == "vaults" end

--- Loads effects before they are needed: the first frame with a shader takes long, and so does the first copy of an effect. Either would
--- cause a hitch in a fight.
scenes.covered:Add(function(camera)
  if not hasFights() then return end
  samples = resources:SpawnGameObject("samples", "effect/prefabs/samples.prefab")
  samples.Transform:SetParent(camera.Transform, false)
  samples.Transform.LocalPosition = Vector3(0, 0, 4)
  for _, look in ipairs(listCombatEffects()) do warmUp(look) end
end)

--- Loads the remaining effects in the background: other players may use these skills, and the hero may equip them.
scenes.ready:Add(function()
  if samples and alive(samples) then resources:DespawnGameObject(samples) end
  samples = nil
  if not hasFights() then return end
  local _, others = listCombatEffects()
  for _, look in ipairs(others) do
    local request = resources:LoadAssetAsync(prefabOf(look), GameObject, -1)
    request:AddAction(function()
      warmUp(look)
      request:Dispose()
    end)
  end
end)

return effects
