-- The entities of the world: players, creatures, NPCs. Each is a table, which the client reads by field name without keeping a copy,
-- and whose functions it calls as methods. Its field "entity" is the client's object; modules that use this object call the
-- table "body".

local manager = KX.AppFacade.entityManager

-- The maximum number of spring bones (hair, cloaks) that are simulated at a time, of all entities.
KX.Game.SpringBoneContainer.maxBoneCount = 48

-- The initial speed of a jump in m/s, and gravity in m/s².
local jumpSpeed, gravity = 5.5, 14

local actor = {
  --- All entities by id.
  all = {},

  --- Raised when an entity has spawned; with its table.
  spawned = Event(),

  --- Raised when an entity's model is loaded, also after a change; with its table.
  modelLoaded = Event(),

  --- Raised when an entity says something that is shown above its head; with its table and the text.
  spoke = Event(),

  --- Raised before an entity is removed; with its table.
  despawning = Event(),
}

--- Defaults and methods of all entities.
local Actor = {
  hasShadow = false,

  --- The entity's current gait: "ON_FOOT", "RIDING" or "FLYING".
  gait = "ON_FOOT",

  --- The speed of the model's slowest walk animation, in m/s.
  slowest = 1.5,

  --- The speed of the model's fastest walk animation, in m/s.
  fastest = 5,

  --- The distance between the front and the hind feet of a model on four legs, in metres, which tilts with the ground; nil for all others.
  stance = nil,
}
Actor.__index = Actor

--- Returns a new table of methods and defaults for a kind of entity. It inherits from that of another kind, or from Actor.
function actor.kind(parent)
  local kind = setmetatable({}, parent or Actor)
  kind.__index = kind
  return kind
end

--- Spawns an entity and returns its table, or nil if the client can't create it. Replaces an entity with the same id.
--- @param name the type in cfg/entity_config.lua
--- @param body the table, such as { id = 17, position = { 152, 0, 118, 90 }, modelId = 301 }
--- @param kind the table that it inherits from; Actor by default
function actor.create(name, body, kind)
  if not body.id then error("the table of the new entity has no id", 2) end
  if actor.all[body.id] then actor.all[body.id]:destroy() end
  setmetatable(body, kind or Actor)
  manager:CreateEntity(name, body)
  if not body.entity then return end
  actor.all[body.id] = body
  actor.spawned:Run(body)
  return body
end

--- Removes all entities, which otherwise stay when a scene is unloaded.
function actor.clear()
  -- Copies the list of entities, since subscribers of "despawning" may spawn others.
  local bodies = {}
  for _, body in pairs(actor.all) do bodies[#bodies + 1] = body end
  for _, body in ipairs(bodies) do body:destroy() end
end

-- ---- Methods of all entities ----

function Actor:destroy()
  if actor.all[self.id] ~= self then return end
  actor.despawning:Run(self)
  actor.all[self.id] = nil
  -- Its last effects may still be visible for a while, but its routines must not go on.
  self.entity:StopRoutines()
  self.entity:OnDestroyEntity()
  self.entity = nil
end

--- Sets fields that affect the model, such as equipment, and updates the model.
function Actor:change(fields)
  for key, value in pairs(fields) do self[key] = value end
  self.entity:ChangeModel(self)
end

function Actor:jump()
  self.entity:PlayJump(jumpSpeed, gravity)
  if self.isRide then self.horse.entity:PlayJumpAnim() end
end

--- Lets the entity fall to the ground if it is in the air and not jumping or falling yet.
function Actor:drop()
  local entity = self.entity
  local at = entity:GetClientPos()
  if at.Y - entity:GetMapHeight(at.X, at.Y, at.Z) > 0.1 and not entity:IsJumping() and not entity.isFreeFall then entity:PlayJump(0, gravity) end
end

--- Plays a sound at the entity, such as "People/Eat".
function Actor:sound(name)
  self.entity:PlayAudioBind("event:/Fx/" .. name, nil, false)
end

--- Teleports the entity, for example to { x = 152, y = 2, z = 118, yaw = 90 }. Puts it on the ground near that height, unless its field
--- ignoreMapHeight is set.
function Actor:teleport(place)
  local y = self.ignoreMapHeight and place.y or self.entity:GetMapHeight(place.x, place.y, place.z)
  self.entity:ForceSyncPosition2(place.x, y, place.z, place.yaw)
end

--- Sets the movement speed in m/s, and selects the matching animation. Below "slowest" and above "fastest", the animation is played slower
--- or faster instead.
function Actor:setSpeed(speed)
  self.speed = speed
  local scale = self.modelScale or 1
  local stride = speed / scale
  local pace = math.max(self.slowest, math.min(self.fastest, stride))
  self.entity:SetMoveSpeed(speed)
  self.entity:SetRunAnimSpeed(pace, pace, scale)
  self.entity:SetAnimatorFloat("speed", stride)
  if self.isRide then self.horse:setSpeed(speed) end
end

-- ---- Called by the client ----

--- Whether movement may interrupt the current skill: only after its hit, and not while the skill itself moves the entity.
function Actor:checkCanMoveBreakSkill()
  return not self.entity.isSliding and Time.GameTime > (self.strikesAt or 0)
end

--- Called with true when the entity enters the water: plays the sound of a splash, and lets a defeated player drift. For the hero, also called
--- with false when he leaves the water.
function Actor:setSwim(swims)
  if not swims then return end
  self:sound "People/Plunge"
  if not self.isDown then return end
  -- A defeated player has dropped into the water.
  self.entity:SetAnimatorTrigger("die", false)
  self.entity:SetAnimatorTrigger("drift", true)
end

function Actor:registerActor(entity)
  self.entity = entity
end

--- Applies the speed to the new model's animator, and raises modelLoaded.
function Actor:onModelLoaded()
  if self.speed then self:setSpeed(self.speed) end
  actor.modelLoaded:Run(self)
end

--- Initializes the animator of an entity's wings, so that wings put on in flight are open at once.
function Actor:initWingAnimator(animator)
  animator:SetBool("isFly", self.entity.isFly)
end

--- Turns received shadows on again, which each model change turns off. Without them, entities under trees would look sunlit.
function Actor:onModelChangeLoaded()
  self.entity:ReceiveShadow(true)
end

return actor
