-- Combat. The hero's own skills are shown at once; their damage and healing come from the server.

local actor = require "game.actor"
local effects = require "game.effects"
local locomotion = require "game.locomotion"
local interpolation = require "game.interpolation"
local hero = require "game.hero"
local hud = require "ui.hud"
local looks = require "cfg.looks"
local messages = require "core.messages"
local combat_config = require "game.combat_config"
local interactions = require "game.interactions"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"

-- The duration of the hit stop, in seconds: the animations of attacker and target pause at a hit.
local hitStop = 0.07

-- The initial horizontal speed of the knockback from the final hit, in m/s.
local knockbackSpeed = 9

-- The fraction of the hero's health from which a hit shakes the camera strongly.
local heavyHit = 0.12

-- An entity leaves combat this many seconds after its last cast or the last hit that it took.
local combatTimeout = 8

-- Seconds after a defeat until the player can choose to respawn elsewhere. The pause keeps him from choosing that by accident.
local giveUpDelay = 2

-- Seconds from the hit of a creature's skill until the hero's position is reported: whoever leaves its area at the last moment isn't hit.
local evasionGrace = 0.05

-- The colour that flashes on healed entities.
local healColor = Color(0.66, 0.89, 0.42)

local fight = {
  --- Raised when an entity is damaged or healed; with its table, the amount (negative for healing), and the table of the entity that caused
  --- it, or nil.
  damaged = Event(),

  --- Raised before an entity uses a skill; with the entity's table.
  castStarting = Event(),

  --- Raised after the hero has begun to use a skill; with its entry in combat_config.skills, and the position that it is aimed at.
  heroCastStarted = Event(),

  --- The table of the target that the interface shows, or nil. Set by game/target.lua.
  target = nil,

  --- Whether the player has selected or locked the target. Skills are aimed at it then, if it is in range. Set by game/target.lua.
  isTargetSelected = false,

  --- Returns the position of the nearest member of a swarm, or nil. Takes the maximum distance, in metres, and the position from which it
  --- is measured, by default the hero's. Set by game/swarm.lua.
  findSwarmMember = nil,

  --- Raised when an entity is defeated; with its table.
  defeated = Event(),

  --- Raised when an entity is revived; with its table.
  revived = Event(),
}

-- ---- Skills ----

-- The time at which the current cast of an entity ends, by the entity's table. The next cast can begin earlier, after the hit.
local castingUntil = {}

-- The time at which an entity leaves combat, by the entity's table.
local inCombatUntil = {}

-- The time at which the hero's position is reported for the current skill of a creature, by the creature's id.
local hitSeenAt = {}

local function enterCombat(body)
  if not inCombatUntil[body] then body.entity:OnEnterCombat() end
  inCombatUntil[body] = Time.GameTime + combatTimeout
end

local function endCast(body)
  castingUntil[body] = nil
  body.entity:OnSkillEnd()
  effects.endAfterimages(body)
end

--- Starts the cast of a skill by an entity.
--- @param target may be nil
--- @param place the position that the skill is aimed at, with the entity's heading; a skill that moves the entity takes it there
local function startCast(body, skill, target, place)
  local entity, now = body.entity, Time.GameTime
  if castingUntil[body] then endCast(body) end
  fight.castStarting:Run(body)
  -- Other players may run on during a skill. Stopped, they would have to catch up with their next position.
  if body.kind or body == hero.body or skill.movesUser then interpolation.stop(body) else interpolation.turn(body, place.yaw) end
  body.strikesAt, castingUntil[body] = now + skill.hitDelay, now + skill.duration
  if body.kind then hitSeenAt[body.id] = body.strikesAt + evasionGrace end
  local at, yaw = entity:GetClientPos(), math.rad(place.yaw)
  entity:SetAgentLookAt(at.X + math.sin(yaw), at.Y, at.Z + math.cos(yaw), 0)
  enterCombat(body)
  entity:EnterSkillState()
  if body.kind then
    entity:PlaySkillAnim(skill.name, 0.08, 1, false)
  elseif entity.isSwimming then
    -- Only the arms move: the animations of skills would lift the whole body out of the water.
    entity:SetAnimatorTrigger("light", true)
  else
    local move = looks.skills[skill.name].move or looks.move
    entity:PlaySkillAnim(move.name, 0.08, math.min(2, move.strikes / skill.hitDelay), false)
  end
  entity.isSliding, body.leapsUntil = skill.movesUser, skill.movesUser and body.strikesAt or nil
  if skill.movesUser then interpolation.start(body, place, skill.hitDelay) end
  effects.cast(skill, body, target, place)
end

local function update()
  local now = Time.GameTime
  for body, ends in pairs(castingUntil) do
    if now > ends then endCast(body) end
  end
  for body, ends in pairs(inCombatUntil) do
    if now > ends then
      inCombatUntil[body] = nil
      body.entity:OnLeaveCombat()
    end
  end
  for creature, due in pairs(hitSeenAt) do
    if now > due then
      hitSeenAt[creature] = nil
      if hero.body then hero.reportHitSeen(creature) end
    end
  end
end

-- ---- The hero's skills ----

-- The time at which all charges of a skill are available again, by the skill's id.
local chargesFullAt = {}

--- Returns the seconds until a skill has a charge again, or 0 if it has one.
function fight.remainingCooldown(skill)
  return math.max(0, (chargesFullAt[skill.id] or 0) - Time.GameTime - (skill.charges - 1) * skill.cooldown)
end

--- Returns the target of a skill, or nil: the target that the player has selected, if it is in range, or else the nearest creature. A creature to
--- the side of the hero's heading counts as farther away, by 1 m for every 20°. For a healing skill, returns an injured or defeated player, or
--- the hero himself if there is none.
local function findTarget(skill)
  local heals = skill.damage < 0
  local x, _, z, yaw = hero.body.entity:GetCurrentPositionXYZ()
  local chosen, least
  for _, body in pairs(actor.all) do
    if body.health and (heals or not body.isDown) and heals == not body.kind and body ~= hero.body and not (heals and body.health == body.mostHealth) then
      local at = body.entity:GetClientPos()
      local dx, dz = at.X - x, at.Z - z
      local distance = math.sqrt(dx * dx + dz * dz)
      if distance <= skill.range and fight.isTargetSelected and body == fight.target then return body end
      local aside = math.abs((math.deg(math.atan(dx, dz)) - yaw + 540) % 360 - 180)
      if distance <= skill.range and (not least or distance + aside / 20 < least) then chosen, least = body, distance + aside / 20 end
    end
  end
  return chosen or heals and hero.body or nil
end

--- Returns the position that the hero aims a skill at, and his heading: towards another entity, a member of a swarm, or else straight ahead.
--- For a skill that moves him, the position is where he lands.
local function aim(skill, target)
  local entity = hero.body.entity
  local x, y, z, yaw = entity:GetCurrentPositionXYZ()
  local reach = skill.range * 0.6
  local at = target and target ~= hero.body and target.entity:GetClientPos() or not target and fight.findSwarmMember and fight.findSwarmMember(skill.range)
  if at then
    yaw, reach = math.deg(math.atan(at.X - x, at.Z - z)), math.sqrt((at.X - x) ^ 2 + (at.Z - z) ^ 2)
    -- A leap ends in front of the target.
    if skill.movesUser then reach = math.max(0, reach - effects.leapGap) end
  end
  local place = { x = x + math.sin(math.rad(yaw)) * reach, z = z + math.cos(math.rad(yaw)) * reach, yaw = yaw }
  place.y = entity:GetMapHeight(place.x, y, place.z)
  if skill.movesUser then place.x, place.y, place.z = table.unpack(entity:GetInstantMoveSkillPos({ x, y, z, yaw }, { place.x, place.y, place.z, yaw }, 1)) end
  return place
end

--- Whether the hero's target is too far away for a skill that has no other target. If so, turns him towards it, and notifies the player.
--- Always false for skills that heal or move the hero.
--- @param target the result of findTarget for the skill
local function isTooFar(skill, target)
  local foe = fight.target
  if target or skill.damage < 0 or skill.movesUser or not foe or foe.isDown or fight.findSwarmMember and fight.findSwarmMember(skill.range) then return false end
  local at = foe.entity:GetClientPos()
  hero.body.entity:SetAgentLookAt(at.X, hero.place().Y, at.Z, 0)
  hud.notify(("The %s is too far away"):format(foe.name), 2)
  return true
end

--- Uses a skill of the hero by its name, such as "moths". Returns false if it is on cooldown, the target is too far away, or the hero can't
--- use it now.
function fight.use(name)
  local skill = combat_config.skills[name]
  local body = hero.body
  if not body or body.isDown or fight.remainingCooldown(skill) > 0 or castingUntil[body] and Time.GameTime < body.strikesAt then return false end
  -- Skills that move the hero do so on the ground, and would take a flying hero down to it.
  if skill.movesUser and (body.entity.isFly or body.entity.isFreeFall) then return false end
  local target = findTarget(skill)
  if isTooFar(skill, target) then return false end
  local place = aim(skill, target)
  -- The camera may still be turning behind the hero on an automatic path, and would follow each of his turns.
  messages.send "CAMERA_NAVI_ROTATE_STOP"
  chargesFullAt[skill.id] = math.max(chargesFullAt[skill.id] or 0, Time.GameTime) + skill.cooldown
  startCast(body, skill, target, place)
  server.send("Use", { skill = skill.id, target = target and target.id, place = place })
  fight.heroCastStarted:Run(skill, place)
  return true
end

--- Returns the prompt and the action for reviving a defeated player near a position, or nil.
local function offerRevive(at)
  for _, body in pairs(actor.all) do
    if body.isDown and not body.kind and body ~= hero.body and Vector3.Distance(at, body.entity:GetClientPos()) < interactions.reach then
      return "Help " .. body.name .. " up", function() server.send("Rise", { character = body.id }) end, body
    end
  end
end

--- Returns the prompt and the action for giving up: a defeated hero can respawn elsewhere instead of waiting for a revive. Nil shortly after
--- the defeat.
local function offerToGiveUp()
  if Time.GameTime < hero.body.fellAt + giveUpDelay then return end
  return scenes.name == "vaults" and "Wake outside the hall" or "Wake on the green", function() server.send "Rise" end
end

-- ---- Hits, defeats and revives ----

local function flash(body, amount)
  if amount > 0 then
    messages.send("HIGHLIGHT_MODEL", { id = body.id, duration = 0.12 })
  else
    messages.send("SLOWDOWN_MODEL", { id = body.id, duration = 0.5, color = healColor })
  end
end

--- Shows a hit on an entity: it enters combat, plays its hit reaction unless it is casting or still spawning, and pauses for the hit stop.
--- @param by the attacker, who pauses, too; may be nil
local function playHitReaction(body, by)
  enterCombat(body)
  if not castingUntil[body] and Time.GameTime > (body.risenAt or 0) then body.entity:SetAnimatorTrigger("hit", true) end
  body.entity:FrameFreeze(hitStop)
  if by then by.entity:FrameFreeze(hitStop) end
end

--- Plays the animation and the effect for each phase that a boss has entered, given its health before the hit.
local function showPhase(body, before)
  for _, phase in ipairs(body.kind and body.kind.phases or {}) do
    local least = phase.healthBelow * body.mostHealth
    if before > least and body.health <= least and body.health > 0 then
      body.entity:SetAnimatorTrigger("rouse", true)
      effects.showPhaseChange(body)
    end
  end
end

local function onBlow(message)
  local by = actor.all[message.character]
  for _, hurt in ipairs(message.hurt) do
    local body = actor.all[hurt.target]
    if body then
      local before = body.health
      body.health = hurt.health
      if message.skill > 0 then flash(body, hurt.amount) end
      if hurt.amount > 0 then
        if body == hero.body then messages.send("CAMERA_SHAKE", hurt.amount < heavyHit * body.mostHealth and "hit" or "heavy_blow") end
        playHitReaction(body, by)
        showPhase(body, before)
      end
      if hurt.amount > 0 or message.skill > 0 then effects.hit(combat_config.skills[message.skill], body, by) end
      fight.damaged:Run(body, hurt.amount, by)
    end
  end
end

--- Plays the animation of an entity's defeat or revive. A defeated player also drops from his horse or out of the air.
local function showDown(body)
  local entity, swims = body.entity, body.entity.isSwimming
  entity:UpdateEntityDeadState(body.isDown)
  -- The trigger of the opposite animation may still be pending, and would fire later.
  entity:SetAnimatorTrigger(body.isDown and "born" or "die", false)
  if not body.kind then entity:SetAnimatorTrigger("drift", false) end
  entity:SetAnimatorTrigger(body.isDown and (swims and "drift" or "die") or swims and "swim" or "born", true)
  if not body.isDown or body.kind then return end
  -- A defeated player drops from a horse or out of the air.
  locomotion.setGait(body, "ON_FOOT")
  body:drop()
end

local function setDown(body, isDown)
  if isDown and Time.GameTime < (body.strikesAt or 0) then effects.cancel(body) end
  if castingUntil[body] then endCast(body) end
  -- Another player is interpolated, so he hasn't yet reached the place of his defeat. He slides on to it, or he would be dragged there later.
  if isDown and not body.kind and body ~= hero.body then body.entity.isSliding = true else interpolation.stop(body) end
  body.isDown, body.fellAt = isDown, Time.GameTime
  showDown(body)
end

--- Throws a defeated creature away from its attacker, if its model has a ragdoll.
local function knockBack(body, by)
  local direction = body.entity:GetClientPos() - by.entity:GetClientPos()
  local speed = knockbackSpeed / math.max(0.1, math.sqrt(direction.X ^ 2 + direction.Z ^ 2))
  body.entity:PlayRagdollDead({ direction.X * speed, knockbackSpeed / 2, direction.Z * speed }, { "Body", "Chest" })
end

local function on(name, action)
  server.on(name, function(message)
    local body = actor.all[message.character]
    if body then action(body, message) end
  end)
end

function fight.start()
  session.entered:Add(function(world)
    local body = hero.body
    body.health, body.mostHealth = world.self.health, world.self.most_health
    -- Whether the hero is still defeated after a reconnect.
    local isDown = world.self.is_down == true
    if isDown ~= (body.isDown == true) then setDown(body, isDown) end
  end)
  on("Use", function(body, message)
    local place = message.place
    -- A creature may aim at a player in the air.
    place.y = body.entity:GetMapHeight(place.x, place.y, place.z)
    startCast(body, combat_config.skills[message.skill], actor.all[message.target], place)
  end)
  server.on("Blow", onBlow)
  on("Fall", function(body, message)
    body.health = 0
    setDown(body, true)
    local by = actor.all[message.by]
    if body.kind and by then knockBack(body, by) end
    fight.defeated:Run(body)
  end)
  on("Rise", function(body, message)
    body.health = message.health
    -- Where the server revives the entity, and where it has lain. A player who is revived on the spot stays exactly there, perhaps on a roof.
    local place, at = message.place, body.entity:GetClientPos()
    local isElsewhere = (place.x - at.X) ^ 2 + (place.z - at.Z) ^ 2 > interactions.reach ^ 2
    if isElsewhere and body == hero.body then hero.teleport(place) elseif isElsewhere then body:teleport(place) end
    setDown(body, false)
    fight.revived:Run(body)
  end)
  actor.despawning:Add(function(body)
    if inCombatUntil[body] then body.entity:OnLeaveCombat() end
    castingUntil[body], inCombatUntil[body] = nil, nil
  end)
  -- An entity that was defeated before it spawned here gets its model only now.
  actor.modelLoaded:Add(function(body)
    if body.isDown then showDown(body) end
  end)
  interactions.add(offerRevive)
  interactions.add(offerToGiveUp, true)
  OnFrame:Add(update)
end

return fight
