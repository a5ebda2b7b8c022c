-- The NPCs of the hamlet: their daily routes and dialogue.

local actor = require "game.actor"
local loading_panel = require "ui.loading_panel"
local evening = require "game.evening"
local evening_config = require "cfg.evening"
local interpolation = require "game.interpolation"
local hero = require "game.hero"
local hud = require "ui.hud"
local interactions = require "game.interactions"
local panels = require "ui.panels"
local scenes = require "scene.scenes"

--- The scenes in which the NPCs of the hamlet are spawned.
local around = { login = true, world = true }

--- Stops on the NPCs' routes (x, z).
local farmGate, field, well = { 163, 140 }, { 158, 158 }, { 151, 123 }
local innDoor, mill, southOfBridge, lookout = { 157.5, 127.5 }, { 163, 113 }, { 149.8, 90 }, { 155, 72 }

--- The NPCs. Each walks from stop to stop in a loop, at a "pace" in m/s, or stays where it is. It starts after "waits" seconds. At each stop
--- it rests for a random time between the two values of "rest", in seconds, and then plays one of its "gestures", if any.
--- "says" is its dialogue, "saysLit" the one while any lantern burns, if that differs, and "shows" the panel that it opens. "calls" is said
--- once each evening when the hero is near, if at least "least" and at most "most" lanterns burn.
--- The ids are negative, since those of the server are not.
local villagers = {
  {
    id = -1, name = "Farmer", modelId = 201, position = { 162, 0, 146, 0 }, stops = { field, farmGate, well }, pace = 1.3, rest = { 6, 14 },
    calls = "Mind the wheat. Something creeps in it.",
    says = "The mist stays out of my wheat as long as a lantern burns beside it.",
  },
  {
    id = -2, name = "Messenger", modelId = 204, position = { 149.2, 0, 91.5, 180 }, waits = 4, stops = { innDoor, mill, southOfBridge, lookout }, pace = 3.2, rest = { 2, 5 },
    calls = "The lanterns are out! Light them, before the mist comes down!", most = 0,
    says = "No time! The lanterns are out all the way up to the ruin. That is the whole message.",
    saysLit = "No time! The lanterns burn again, and the next valley must hear of it. That is the whole message.",
  },
  {
    id = -3, name = "Weaver", modelId = 202, position = { 154, 0, 123.8, 130 }, rest = { 5, 8 }, gestures = { "talk" },
    says = "The watchman's wings never carried him up. He always jumped first.",
  },
  {
    id = -4, name = "Elder", modelId = 203, position = { 155.1, 0, 122.8, -50 }, rest = { 6, 10 }, gestures = { "talk", "talk", "wave" },
    calls = "So they burn again. Light six, and the watchtower lets you in.", least = 1, most = evening_config.lanternsToOpen - 1,
    says = "What sleeps below the tower rang the bell once. It has kept it to itself ever since.",
  },
  {
    id = -5, name = "Miller", modelId = 205, position = { 164.2, 0, 106.6, 270 }, rest = { 7, 12 }, gestures = { "wave" },
    says = "Take the mare. She likes the shore, and finds her own way home.",
  },
  {
    id = -6, name = "Smith", modelId = 206, position = { 149.6, 0, 152.6, 100 }, rest = { 6, 12 }, gestures = { "talk" },
    says = "Take the one that likes your hand.", shows = "smith_panel",
  },
}

-- The distance at which an NPC calls to the hero, in metres, and seconds between two checks.
local callDistance, interval = 9, 0.3

-- The duration of a dialogue, in seconds. Meanwhile, the NPC stands still. Others don't call the hero, since that would hide the text.
local dialogueSeconds = 5

-- The time of the next search for an NPC that calls the hero.
local nextCheck = 0

-- The NPC whose dialogue is offered by a prompt; nil for none.
local offered

local Npc = actor.kind()

-- The maximum length of the segments in which an NPC walks, in metres. Its direction is calculated anew for each.
local lookahead = 0.8

--- Walks straight to a position, segment by segment, and returns on arrival. Pauses during a dialogue.
local function go(self, place)
  while self.entity do
    local at = self.entity:GetClientPos()
    local dx, dz = place.X - at.X, place.Z - at.Z
    local left = math.sqrt(dx * dx + dz * dz)
    if left < 0.1 then return end
    while self.listens do coroutine.yield() end
    local fraction = math.min(1, lookahead / left)
    local x, z = at.X + dx * fraction, at.Z + dz * fraction
    -- Extrapolates beyond the end of a segment, so that the NPC doesn't stop between two.
    interpolation.start(self, { x = x, y = at.Y, z = z, yaw = math.deg(math.atan(dx, dz)) }, left * fraction / self.pace, fraction < 1 and 2 or 1)
    coroutine.yield(WaitSeconds(left * fraction / self.pace))
  end
end

local function walk(self, stop)
  local path = self.entity:CalculatePath(Vector3(stop[1], self.entity:GetMapHeight(stop[1], 0, stop[2]), stop[2]))
  if not path then return end
  self:setSpeed(self.pace)
  for _, waypoint in ipairs(path) do go(self, waypoint) end
end

--- Runs the daily routine of an NPC, which never ends.
function Npc:live()
  local turn = 0
  if self.waits then coroutine.yield(WaitSeconds(self.waits)) end
  while true do
    if self.stops then
      walk(self, self.stops[turn % #self.stops + 1])
      turn = turn + 1
    end
    coroutine.yield(WaitSeconds(SharedRandom.Range(self.rest[1], self.rest[2])))
    if self.gestures then self.entity:SetAnimTrigger(self.gestures[math.random(#self.gestures)], true) end
  end
end

--- Starts the NPC's dialogue: turns it to the hero, shows its text, and opens its panel if it has one.
function Npc:answer()
  interpolation.stop(self)
  self.entity:StopMove()
  local at = hero.place()
  self.entity:SetAgentLookAt(at.X, at.Y, at.Z, 0)
  self.entity:SetAnimTrigger("talk", true)
  actor.spoke:Run(self, self.saysLit and evening.count() > 0 and self.saysLit or self.says)
  nextCheck = Time.RealTime + dialogueSeconds
  if self.shows then panels.open(self.shows) end
  self.listens = true
  self.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(dialogueSeconds))
    self.listens = false
  end)
end

--- Makes the NPC wave and call to the hero, without interrupting its daily routine.
function Npc:call()
  self.hasCalled = true
  self.entity:SetAnimTrigger("wave", true)
  actor.spoke:Run(self, self.calls)
  nextCheck = Time.RealTime + dialogueSeconds
end

local function findCaller()
  if Time.RealTime < nextCheck then return end
  nextCheck = Time.RealTime + interval
  -- Not before the hero has spawned and the player can see the valley.
  if scenes.name ~= "world" or not hero.body or hero.body.id == 0 or hud.isHidden or loading_panel.isOpen or evening.isDay() then return end
  local at, count = hero.place(), evening.count()
  for _, body in ipairs(villagers) do
    local isDue = body.calls and not body.hasCalled and count >= (body.least or 0) and count <= (body.most or count)
    if isDue and body.entity and Vector3.Distance(at, body.entity:GetClientPos()) < callDistance then return body:call() end
  end
end

--- Returns the prompt and the action for a dialogue with an NPC near a position, or nil. The offered NPC stays the same while it is near,
--- even if another one walks past, unless the player clicks that one.
local function findInteraction(at)
  local function isThere(body)
    return body.entity and not body.listens and Vector3.Distance(at, body.entity:GetClientPos()) < interactions.reach
  end
  if offered and not isThere(offered) then offered = nil end
  for _, body in ipairs(villagers) do
    if (not offered or body == interactions.clicked) and isThere(body) then offered = body end
  end
  if offered then return "Talk to the " .. offered.name, function() offered:answer() end, offered end
end

local npcs = {}

function npcs.start()
  scenes.opened:Add(function(name)
    if not around[name] then return end
    for _, body in ipairs(villagers) do
      body.listens = false
      actor.create("Monster", body, Npc)
    end
  end)
  -- The terrain is loaded now, so that their height is known.
  scenes.covered:Add(function()
    for _, body in ipairs(villagers) do
      local at = body.position
      if body.entity then body:teleport { x = at[1], y = at[2], z = at[3], yaw = at[4] or 0 } end
    end
  end)
  scenes.ready:Add(function()
    for _, body in ipairs(villagers) do
      if body.entity then body.entity:StartRoutine(function() body:live() end) end
    end
  end)
  scenes.leaving:Add(function()
    for _, body in ipairs(villagers) do
      if body.entity then body:destroy() end
    end
  end)
  evening.begun:Add(function()
    for _, body in ipairs(villagers) do body.hasCalled = false end
  end)
  interactions.add(findInteraction)
  OnFrame:Add(findCaller)
end

return npcs
