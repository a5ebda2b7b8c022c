-- Fights: what everybody does to everybody. The game shows at once what its own hero does; what comes of it the server says.

local actor = require "game.actor"
local effects = require "game.effects"
local gaits = require "game.gaits"
local gliding = require "game.gliding"
local hero = require "game.hero"
local hud = require "ui.hud"
local looks = require "cfg.looks"
local messages = require "core.messages"
local numbers = require "game.numbers"
local offers = require "game.offers"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"

-- Both stand still for a moment when a blow lands, in seconds.
local freeze = 0.07

-- How fast the last blow throws a creature, in metres a second.
local shove = 9

-- Whoever hasn't struck or been struck for so long is at peace again, in seconds.
local peace = 8

-- Nobody gives up before he has seen that he has fallen: so long, in seconds, the key may still do what it was meant for.
local shock = 2

-- Whoever is healed is seen in this light.
local green = Color(0.66, 0.89, 0.42)

local fight = {
  --- Somebody is hurt, or healed by less than 0; with his table, the amount, and that of who did it.
  hurt = Event(),

  --- Somebody is about to use a skill; with his table.
  begins = Event(),

  --- The hero begins a skill, which has to come back now; with what it is, and where it goes.
  began = Event(),

  --- The foe in view, if there is one. Whoever is too far away for a skill is told so, and it isn't used up.
  inView = nil,

  --- Says where the nearest foe is that has no table of its own, such as one of a swarm; with how far one reaches, and from where if that
  --- isn't the hero's place.
  findOther = nil,

  --- Somebody falls; with his table.
  fell = Event(),

  --- Somebody is up again; with his table.
  rose = Event(),
}

-- ---- Skills ----

-- Who is at it, and until when.
local busy = {}

-- Who is ready for a blow, and until when.
local alert = {}

local function rouse(body)
  if not alert[body] then body.entity:OnEnterCombat() end
  alert[body] = Time.GameTime + peace
end

local function finish(body)
  busy[body] = nil
  body.entity:OnSkillEnd()
  effects.over(body)
end

--- Lets somebody begin a skill. Where he looks, and where he comes down if it carries him, says the place.
local function begin(body, skill, target, place)
  local entity, now = body.entity, Time.GameTime
  if busy[body] then finish(body) end
  fight.begins:Run(body)
  gliding.stop(body)
  body.strikesAt, busy[body] = now + skill.after, now + skill.lasts
  local at, yaw = entity:GetClientPos(), math.rad(place.yaw)
  entity:SetAgentLookAt(at.X + math.sin(yaw), at.Y, at.Z + math.cos(yaw), 0)
  rouse(body)
  entity:EnterSkillState()
  if body.kind then
    entity:PlaySkillAnim(skill.name, 0.08, 1, false)
  else
    local move = looks.skills[skill.name].move or looks.move
    entity:PlaySkillAnim(move.name, 0.08, math.min(2, move.strikes / skill.after), false)
  end
  entity.isSliding = skill.carries
  if skill.carries then gliding.start(body, place, skill.after) end
  effects.cast(skill, body, target, place)
end

local function update()
  local now = Time.GameTime
  for body, ends in pairs(busy) do
    if now > ends then finish(body) end
  end
  for body, ends in pairs(alert) do
    if now > ends then
      alert[body] = nil
      body.entity:OnLeaveCombat()
    end
  end
end

-- ---- What the hero does ----

-- When all uses of a skill are back, by its number.
local full = {}

--- The seconds until a skill can be used.
function fight.wait(skill)
  return math.max(0, (full[skill.id] or 0) - Time.GameTime - (skill.uses - 1) * skill.cooldown)
end

--- Of those near enough, the one who is most before the hero; foes, or with a skill that heals, friends who need it.
local function choose(skill)
  local heals = skill.harm < 0
  local x, _, z, yaw = hero.body.entity:GetCurrentPositionXYZ()
  local chosen, least
  for _, body in pairs(actor.all) do
    if body.health and (heals or not body.isDown) and heals == not body.kind and body ~= hero.body and not (heals and body.health == body.mostHealth) then
      local at = body.entity:GetClientPos()
      local dx, dz = at.X - x, at.Z - z
      local distance = math.sqrt(dx * dx + dz * dz)
      local aside = math.abs((math.deg(math.atan(dx, dz)) - yaw + 540) % 360 - 180)
      if distance <= skill.reach and (not least or distance + aside / 20 < least) then chosen, least = body, distance + aside / 20 end
    end
  end
  return chosen or heals and hero.body or nil
end

--- Where a skill goes: to its target, or ahead.
local function aim(skill, target)
  local entity = hero.body.entity
  local x, y, z, yaw = entity:GetCurrentPositionXYZ()
  local reach = skill.reach * 0.6
  local at = target and target ~= hero.body and target.entity:GetClientPos() or not target and fight.findOther and fight.findOther(skill.reach)
  if at then
    yaw, reach = math.deg(math.atan(at.X - x, at.Z - z)), math.sqrt((at.X - x) ^ 2 + (at.Z - z) ^ 2)
    -- Nobody comes down in his foe.
    if skill.carries then reach = math.max(0, reach - effects.gap) end
  end
  local place = { x = x + math.sin(math.rad(yaw)) * reach, y = y, z = z + math.cos(math.rad(yaw)) * reach, yaw = yaw }
  if skill.carries then place.x, place.y, place.z = table.unpack(entity:GetInstantMoveSkillPos({ x, y, z, yaw }, { place.x, y, place.z, yaw }, 1)) end
  return place
end

--- Whether the foe in view, and with him all others, is beyond the reach of a skill. The hero turns to him then.
local function isTooFar(skill, target)
  local foe = fight.inView
  if target or skill.harm < 0 or skill.carries or not foe or foe.isDown or fight.findOther and fight.findOther(skill.reach) then return false end
  local at = foe.entity:GetClientPos()
  hero.body.entity:SetAgentLookAt(at.X, hero.place().Y, at.Z, 0)
  hud.say(("The %s is too far away"):format(foe.name), 2)
  return true
end

--- Uses a skill by its name, such as "moths". False when it is not ready, or the hero can't.
function fight.use(name)
  local skill = numbers.skills[name]
  local body = hero.body
  if not body or body.isDown or fight.wait(skill) > 0 or busy[body] and Time.GameTime < body.strikesAt then return false end
  -- It would carry him over the ground, and so down to it at once.
  if skill.carries and (body.entity.isFly or body.entity.isFreeFall) then return false end
  local target = choose(skill)
  if isTooFar(skill, target) then return false end
  local place = aim(skill, target)
  -- The view came round behind him on a way that he was sent, and would go on with each of his turns.
  messages.send "CAMERA_NAVI_ROTATE_STOP"
  full[skill.id] = math.max(full[skill.id] or 0, Time.GameTime) + skill.cooldown
  begin(body, skill, target, place)
  server.send("Use", { skill = skill.id, target = target and target.id, place = place })
  fight.began:Run(skill, place)
  return true
end

--- Whoever lies near can be helped up.
local function offerHelp(at)
  for _, body in pairs(actor.all) do
    if body.isDown and not body.kind and body ~= hero.body and Vector3.Distance(at, body.entity:GetClientPos()) < offers.reach then
      return "Help " .. body.name .. " up", function() server.send("Rise", { character = body.id }) end
    end
  end
end

--- Who has fallen and waits for nobody comes to elsewhere.
local function offerToGiveUp()
  if Time.GameTime < hero.body.fellAt + shock then return end
  return scenes.name == "vaults" and "Wake outside the hall" or "Wake on the green", function() server.send "Rise" end
end

-- ---- What comes of it ----

local function flash(body, amount)
  if amount > 0 then
    messages.send("HIGHLIGHT_MODEL", { id = body.id, duration = 0.12 })
  else
    messages.send("SLOWDOWN_MODEL", { id = body.id, duration = 0.5, color = green })
  end
end

--- A blow is felt by who strikes and who is struck.
local function feel(body, by)
  rouse(body)
  if not busy[body] then body.entity:SetAnimatorTrigger("hit", true) end
  body.entity:FrameFreeze(freeze)
  if by then by.entity:FrameFreeze(freeze) end
end

--- A creature that fights in phases lets everybody know when another one begins.
local function showPhase(body, before)
  for _, phase in ipairs(body.kind and body.kind.phases or {}) do
    local least = phase.below * body.mostHealth
    if before > least and body.health <= least and body.health > 0 then
      body.entity:SetAnimatorTrigger("rouse", true)
      effects.rouse(body)
    end
  end
end

local function onBlow(news)
  local by = actor.all[news.character]
  for _, hurt in ipairs(news.hurt) do
    local body = actor.all[hurt.target]
    if body then
      local before = body.health
      body.health = hurt.health
      if news.skill > 0 then flash(body, hurt.amount) end
      if hurt.amount > 0 then
        feel(body, by)
        showPhase(body, before)
      end
      if hurt.amount > 0 or news.skill > 0 then effects.hit(numbers.skills[news.skill], body, by) end
      fight.hurt:Run(body, hurt.amount, by)
    end
  end
end

--- Plays the animation of a defeat or a revive. The trigger of the opposite one may still be pending, and would fire later.
local function showDown(body)
  local entity = body.entity
  entity:UpdateEntityDeadState(body.isDown)
  entity:SetAnimatorTrigger(body.isDown and "born" or "die", false)
  entity:SetAnimatorTrigger(body.isDown and "die" or entity.isSwimming and "swim" or "born", true)
  if not body.isDown or body.kind then return end
  -- Whoever is defeated in flight or on a horse drops to the ground.
  gaits.take(body, "ON_FOOT")
  body:drop()
end

local function setDown(body, isDown)
  if isDown and Time.GameTime < (body.strikesAt or 0) then effects.cancel(body) end
  if busy[body] then finish(body) end
  gliding.stop(body)
  body.isDown, body.fellAt = isDown, Time.GameTime
  showDown(body)
end

--- A creature that has a body for it collapses away from the last blow.
local function push(body, by)
  local way = body.entity:GetClientPos() - by.entity:GetClientPos()
  local speed = shove / math.max(0.1, math.sqrt(way.X ^ 2 + way.Z ^ 2))
  body.entity:PlayRagdollDead({ way.X * speed, shove / 2, way.Z * speed }, { "Body", "Chest" })
end

local function on(message, action)
  server.on(message, function(news)
    local body = actor.all[news.character]
    if body then action(body, news) end
  end)
end

function fight.start()
  session.entered:Add(function(world)
    local body = hero.body
    body.health, body.mostHealth = world.self.health, world.self.most_health
    -- Who went away while he lay there still does.
    local isDown = world.self.is_down == true
    if isDown ~= (body.isDown == true) then setDown(body, isDown) end
  end)
  on("Use", function(body, news) begin(body, numbers.skills[news.skill], actor.all[news.target], news.place) end)
  server.on("Blow", onBlow)
  on("Fall", function(body, news)
    body.health = 0
    setDown(body, true)
    local by = actor.all[news.by]
    if body.kind and by then push(body, by) end
    fight.fell:Run(body)
  end)
  on("Rise", function(body, news)
    body.health = news.health
    -- Whoever is revived where he lies stays there: he may lie on a roof. Elsewhere he sees what lies before him.
    local place, at = news.place, body.entity:GetClientPos()
    local isElsewhere = (place.x - at.X) ^ 2 + (place.z - at.Z) ^ 2 > offers.reach ^ 2
    if isElsewhere and body == hero.body then hero.put(place) elseif isElsewhere then body:put(place) end
    setDown(body, false)
    fight.rose:Run(body)
  end)
  actor.left:Add(function(body)
    if alert[body] then body.entity:OnLeaveCombat() end
    busy[body], alert[body] = nil, nil
  end)
  -- Whoever lay there before one came has a body only now.
  actor.embodied:Add(function(body)
    if body.isDown then showDown(body) end
  end)
  offers.add(offerHelp)
  offers.add(offerToGiveUp, true)
  OnFrame:Add(update)
end

return fight
