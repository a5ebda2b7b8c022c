-- Swarms of small creatures. The server only knows which members are alive. Their movement and attacks are simulated by each client.

local fight = require "game.fight"
local hero = require "game.hero"
local combat_config = require "game.combat_config"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"

local simulation = KX.Messager

-- Types of messages to the swarm simulation: create, hit, defeat or remove one member, or remove all ("leave").
local create, hit, die, remove, leave = 35, 37, 38, 39, 9527

-- Types of messages from the swarm simulation: a swarm member has spawned, or begins to bite.
local created, attacks = 36, 42

-- Parameters of the swarm simulation. Distances and times are in tenths of a metre and of a second, angles in degrees. Speeds are in m/s,
-- with two exceptions: "wmoveSpeed" is in tenths of that, and "speed" is the frame rate of the animations.
local behavior = {
  warngDis = 30, fightDisMin = 21, fightDisMax = 27, nokSpeed = 2, forwardSpeed = 5, speed = 20,
  backTimeMin = 6, backTimeMax = 14, backSpeedMin = 2, backSpeedMax = 4, wmoveSpeedMin = 8, wmoveSpeedMax = 20,
  moveTimeMin = 4, moveTimeMax = 15, colliderRatio = 10, blockAngle = 40,
}

-- Seconds from the start of a swarm member's bite until it deals damage, and its maximum distance to the hero at that time, in metres.
local biteDelay, biteRange = 0.4, 3

-- The maximum number of swarm members that spawn per frame.
local spawnsPerFrame = 2

-- Seconds until a defeated swarm member is removed.
local removeDelay = 0.8

-- The minimum time between two sounds of the swarms, in seconds, and the time of the last one.
local soundInterval, lastSound = 0.09, 0

-- The swarms by id, and their members by their ids in the simulation.
local swarms, members = {}, {}

-- The hero's damaging skills whose hit is still to come, each with the position that it is aimed at and the time of its hit.
local pendingHits = {}

-- The hero's last damaging skill, which determines how defeated members fall.
local lastSkill

-- The time at which each current bite deals damage, by the id of the biting swarm member.
local biting = {}

local function idOf(flock, number)
  return flock.id * 1000 + number
end

-- ---- Members ----

local function spawn(flock, number)
  local kind = flock.kind
  local angle, distance = number * 2.4, 2 + (kind.radius - 3) * math.sqrt(number / kind.count)
  local x, z = kind.center[1] + math.cos(angle) * distance, kind.center[2] + math.sin(angle) * distance
  local ask = { id = idOf(flock, number), modelId = kind.id, x = x * 100, z = z * 100, w = math.random(360), home = Vector3(kind.center[1], 0, kind.center[2]), strays = kind.radius }
  for key, value in pairs(behavior) do ask[key] = value end
  members[ask.id] = { flock = flock, number = number }
  simulation.BroadcastLuaTable(create, ask)
end

--- Plays the sound of a swarm member, at most one in each soundInterval.
local function playSound(member)
  if not member or not member.object or not hero.body or Time.GameTime < lastSound + soundInterval then return end
  lastSound = Time.GameTime
  local at = member.object.Transform.Position
  hero.body.entity:PlayAudioAt("event:/Fx/Creatures/Mite", at.X, at.Y, at.Z, nil, false, 0, 0, 0)
end

local function fall(id)
  local member = members[id]
  playSound(member)
  members[id] = nil
  simulation.BroadcastLuaTable(die, { id = id, skillId = lastSkill and lastSkill.id or 1 })
  KX.AppFacade.entityManager:StartRoutine(function()
    coroutine.yield(WaitSeconds(removeDelay))
    simulation.BroadcastLuaTable(remove, { id = id })
  end)
end

local function onNews(news)
  local flock = swarms[news.swarm]
  if not flock then
    flock = { id = news.swarm, kind = combat_config.swarms[news.kind] }
    swarms[news.swarm] = flock
  end
  flock.living = {}
  for _, number in ipairs(news.living) do flock.living[number] = true end
  for id, member in pairs(members) do
    if member.flock == flock and not flock.living[member.number] then fall(id) end
  end
end

--- Spawns the living swarm members that the simulation doesn't have yet, some in each frame.
local function populate()
  local born = 0
  for _, flock in pairs(swarms) do
    for number in pairs(flock.living) do
      if born == spawnsPerFrame then return end
      if not members[idOf(flock, number)] then
        spawn(flock, number)
        born = born + 1
      end
    end
  end
end

-- ---- Hits by the hero ----

local function nearest(place, reach)
  local found, least
  for id, member in pairs(members) do
    local distance = member.object and Vector3.Distance(place, member.object.Transform.Position)
    if distance and distance < (least or reach) then found, least = id, distance end
  end
  return found
end

function fight.findSwarmMember(reach, place)
  local id = nearest(place or hero.place(), reach)
  return id and members[id].object.Transform.Position
end

--- Returns the swarm members that a skill hits, as a table from swarms to lists of member numbers. If the skill has a cone, members near
--- the hero but outside it play a hit reaction without being hit.
local function choose(skill, place)
  local at, yaw = hero.place(), place.yaw
  local aimed = Vector3(place.x, place.y, place.z)
  local hits = {}
  local function add(id)
    local member = members[id]
    hits[member.flock] = hits[member.flock] or {}
    table.insert(hits[member.flock], member.number)
  end
  if skill.cone == 0 and skill.radius == 0 then
    local id = nearest(aimed, 2.5)
    if id then add(id) end
    return hits
  end
  for id, member in pairs(members) do
    if member.object then
      local offset = member.object.Transform.Position - at
      local distance = math.sqrt(offset.X ^ 2 + offset.Z ^ 2)
      if skill.cone > 0 then
        local aside = math.abs((math.deg(math.atan(offset.X, offset.Z)) - yaw + 540) % 360 - 180)
        if distance < skill.range and aside <= skill.cone / 2 then add(id)
        elseif distance < skill.range + 1 then
          -- The hit reaction interrupts a bite.
          biting[id] = nil
          simulation.BroadcastLuaTable(hit, { id = id, skillId = skill.id })
        end
      elseif Vector3.Distance(member.object.Transform.Position, aimed) < skill.radius then
        add(id)
      end
    end
  end
  return hits
end

local function update()
  populate()
  local now = Time.GameTime
  for i = #pendingHits, 1, -1 do
    local pending = pendingHits[i]
    if now > pending.at then
      table.remove(pendingHits, i)
      lastSkill = pending.skill
      for flock, hits in pairs(choose(pending.skill, pending.place)) do
        server.send("SwarmBlow", { swarm = flock.id, skill = pending.skill.id, members = hits })
      end
    end
  end
  for id, at in pairs(biting) do
    if now > at then
      biting[id] = nil
      local member = members[id]
      if member and hero.body and Vector3.Distance(hero.place(), member.object.Transform.Position) < biteRange then
        server.send("SwarmBlow", { swarm = member.flock.id, skill = 0, members = { member.number } })
      end
    end
  end
end

local function clear()
  simulation.BroadcastLuaTable(leave, {})
  swarms, members, biting, pendingHits = {}, {}, {}, {}
end

local swarm = {}

--- Calls a function for each swarm with spawned members, with its table, the number of living members and their centre.
function swarm.each(tell)
  for _, flock in pairs(swarms) do
    local middle, seen = Vector3.Zero, 0
    for _, member in pairs(members) do
      if member.flock == flock and member.object then
        middle, seen = middle + member.object.Transform.Position, seen + 1
      end
    end
    local left = 0
    for _ in pairs(flock.living) do left = left + 1 end
    if seen > 0 then tell(flock, left, middle / seen) end
  end
end

function swarm.start()
  simulation.AddLuaMowData(created, function(news)
    local member = members[news.id]
    if member then member.object = news.obj end
  end)
  simulation.AddMeshAnimator(attacks, function(id)
    biting[id] = Time.GameTime + biteDelay
    playSound(members[id])
  end)
  fight.heroCastStarted:Add(function(skill, place)
    if skill.damage > 0 then table.insert(pendingHits, { skill = skill, place = place, at = Time.GameTime + skill.hitDelay }) end
  end)
  session.on("Swarm", onNews)
  session.entered:Add(clear)
  scenes.leaving:Add(clear)
  OnFrame:Add(update)
end

return swarm
