-- Everybody in the world: players, creatures, folk. The client reads the table of each by name and keeps no copy of it,
-- and calls its functions with the table first.

local manager = KX.AppFacade.entityManager

-- So many bones of hair and cloaks may swing at once.
KX.Game.SpringBoneContainer.maxBoneCount = 48

-- How fast one leaves the ground, and how fast the ground takes one back, in metres a second.
local jumpSpeed, gravity = 5.5, 14

local actor = {
  --- Those who are there, by their ids.
  all = {},

  --- Somebody is there; with the table.
  came = Event(),

  --- Somebody has a body now, or another one; with the table.
  embodied = Event(),

  --- Somebody says something that is seen above his head; with the table, and the text.
  said = Event(),

  --- Somebody goes; with the table, while the entity is still there.
  left = Event(),
}

--- What every table of an entity has unless it says otherwise.
local Actor = {
  hasShadow = false,

  --- How he gets on, as game/gaits.lua knows it.
  gait = "ON_FOOT",

  --- The speeds of the slowest and the fastest movement that the body has for its legs, in metres a second.
  slowest = 1.5,
  fastest = 5,
}
Actor.__index = Actor

--- The table of another kind of entity, which inherits from this one or from a kind of its own.
function actor.kind(parent)
  local kind = setmetatable({}, parent or Actor)
  kind.__index = kind
  return kind
end

--- Makes somebody by his table, such as { id = 17, position = { 152, 0, 118, 90 }, modelId = 301 }.
--- A kind says what he inherits; without one it is what all have.
function actor.create(name, body, kind)
  if actor.all[body.id] then actor.all[body.id]:destroy() end
  setmetatable(body, kind or Actor)
  manager:CreateEntity(name, body)
  if not body.entity then return end
  actor.all[body.id] = body
  actor.came:Run(body)
  return body
end

--- Ends everybody: entities outlive scenes.
function actor.clear()
  for _, body in pairs(actor.all) do body:destroy() end
end

-- ---- What everybody does ----

function Actor:destroy()
  if actor.all[self.id] ~= self then return end
  actor.left:Run(self)
  actor.all[self.id] = nil
  -- Its last effects may still be seen for a while, but nobody lives on in them.
  self.entity:StopRoutines()
  self.entity:OnDestroyEntity()
  self.entity = nil
end

--- Puts on, takes off, or becomes something else: changes the table and shows it.
function Actor:change(what)
  for key, value in pairs(what) do self[key] = value end
  self.entity:ChangeModel(self)
end

function Actor:jump()
  self.entity:PlayJump(jumpSpeed, gravity)
  if self.isRide then self.horse.entity:PlayJumpAnim() end
end

--- Falls to the ground, if it is in the air and doesn't fall already.
function Actor:drop()
  local entity = self.entity
  local at = entity:GetClientPos()
  if at.Y - entity:GetMapHeight(at.X, at.Y, at.Z) > 0.1 and not entity:IsJumping() and not entity.isFreeFall then entity:PlayJump(0, gravity) end
end

--- Lets something be heard of him, such as "People/Eat".
function Actor:sound(name)
  self.entity:PlayAudioBind("event:/Fx/" .. name, nil, false)
end

--- Is somewhere else at once, such as { x = 152, y = 2, z = 118, yaw = 90 }.
function Actor:put(place)
  local y = self.ignoreMapHeight and place.y or self.entity:GetMapHeight(place.x, place.y, place.z)
  self.entity:ForceSyncPosition2(place.x, y, place.z, place.yaw)
end

--- Says how fast somebody goes, in metres a second. His body chooses among its movements by that, and plays them faster or
--- slower only where it has none for it.
function Actor:go(speed)
  self.speed = speed
  local scale = self.modelScale or 1
  local stride = speed / scale
  local pace = math.max(self.slowest, math.min(self.fastest, stride))
  self.entity:SetMoveSpeed(speed)
  self.entity:SetRunAnimSpeed(pace, pace, scale)
  self.entity:SetAnimatorFloat("speed", stride)
  if self.isRide then self.horse:go(speed) end
end

-- ---- What the client tells ----

--- Whether one who wants to go may leave a skill for it: when that has struck, and carries him nowhere.
function Actor:checkCanMoveBreakSkill()
  return not self.entity.isSliding and Time.GameTime > (self.strikesAt or 0)
end

--- He gets into the water.
function Actor:setSwim(swims)
  if swims then self:sound "People/Plunge" end
end

function Actor:registerActor(entity)
  self.entity = entity
end

--- The new body doesn't know yet how fast he goes.
function Actor:onModelLoaded()
  if self.speed then self:go(self.speed) end
  actor.embodied:Run(self)
end

--- Wings that are put on in the air open at once.
function Actor:initWingAnimator(animator)
  animator:SetBool("isFly", self.entity.isFly)
end

--- The client lets nobody receive shadows after a change, and whoever walks through a wood would glow.
function Actor:onModelChangeLoaded()
  self.entity:ReceiveShadow(true)
end

return actor
