-- Makes random calls on an entity, also from its callbacks. For comparison, it then creates a second entity with only the last requests.
local actor, locomotion, wardrobe = require 'game.actor', require 'game.locomotion', require 'game.wardrobe'
local materials, keys = { 'Procedural/vaults/stone', 'ui/bar' }, { 'aura', 'spark' }
local body, request, isReacting, ended, played

local function createBody(id)
  local made = { id = id, position = { 152, 0, 118, 90 } }
  wardrobe.dress(made, { 111 })
  return made
end

--- Shows the requested model: one in parts, one in one piece, or none.
local function show(what, entity)
  what.modelId, what.hideModel = request.modelId, request.isHidden
  if what == body then hasBody, hasChanged = request.isHidden, request.isHidden end
  entity:ChangeModel(what)
end

local calls = {
  function() -- Changes the table that is shown already.
    body.modelInfo.physique = 110 + math.random(2)
    body.modelInfo.body, body.modelInfo.head = math.random(3), math.random(0, 3)
    body.weaponsInfo[1].modelId = 400 + math.random(3)
    request.modelId, request.isHidden = nil, nil
    show(body, body.entity)
  end,
  function() request.modelId, request.isHidden = 300 + math.random(3), nil show(body, body.entity) end,
  function() request.isHidden = math.random(3) == 1 or nil show(body, body.entity) end,
  function()
    local material = materials[math.random(#materials)]
    if request.isHidden or request.modelId then request.materials.whole[material] = true end
    if request.isHidden or not request.modelId then request.materials.parts[material] = true end
    body.entity:AddOtherMat(material, 0)
  end,
  function()
    local material = materials[math.random(#materials)]
    request.materials.whole[material], request.materials.parts[material] = nil, nil
    body.entity:RemoveOtherMat(material, 0)
  end,
  function() request.isVisible = math.random(2) == 1 body.entity:SetModelVisible(request.isVisible) end,
  function() body.entity.GameObject:SetActive(math.random(3) > 1) end,
  function()
    played = played + 1
    local weapon = math.random(2) == 1
    body.entity:PlayEffect(keys[math.random(#keys)], {
      effect = 'spark', path = 'skills/shared_light_hit', instanceId = played, isAsync = math.random(2) == 1, mountType = weapon and 8 or 1,
      bone = 'HP_right_hand', equipId = 0, duration = math.random(3) * 0.1 })
  end,
  function() body.entity:StopEffect(keys[math.random(#keys)]) end,
  function() require('core.messages').send('SLOWDOWN_MODEL', { id = 17, duration = 0.1 }) end,
  function() require('core.messages').send('HIGHLIGHT_MODEL', { id = 17, duration = 0.1 }) end,
  function() request.throughWalls = math.random(2) == 1 body.entity:EnableXRay(request.throughWalls) end,
  function() body.entity:SetFacialInfo(math.random(2) == 1 and body.face or nil) end,
  function() body.entity:ChangeEquips(body.weaponsInfo) end,
  function() body.entity:ChangeEquipState(0, math.random(2) == 1) end,
  function() body.entity:SkillChangeEquipInfo(0, math.random(2) == 1) end,
  function()
    body.weaponsInfo[2] = { modelId = 400 + math.random(3), hangData = { attachHp = 'HP_left_hand', hangHp = 'HP_hang_back' } }
    body.entity:ChangeEquips(body.weaponsInfo)
  end,
  function() locomotion.setGait(body, math.random(2) == 1 and 'RIDING' or 'ON_FOOT') end,
  function() if body.horse then body.horse.modelId = math.random(2) == 1 and 501 or 301 body.horse.entity:ChangeModel(body.horse) end end,
}

local function react() if isReacting and math.random(2) == 1 then calls[math.random(#calls)]() end end

function start(seed)
  math.randomseed(seed)
  request, ended, played, isReacting = { materials = { whole = {}, parts = {} }, isVisible = true, throughWalls = false }, {}, 0, true
  body = createBody(17)
  body.onLoadedEffect = react
  function body:onModelLoaded() hasBody = true getmetatable(self).__index.onModelLoaded(self) react() end
  function body:onModelChangeLoaded() hasChanged = true react() end
  function body:onDestroyEffect(_, id) ended[id] = (ended[id] or 0) + 1 react() end
  actor.create('Player', body)
  body.entity.modelView.eventSkeletonUnload, body.entity.modelView.eventStartTask = react, react
end

function call() calls[math.random(#calls)]() end

function finish()
  isReacting = false
  body.entity.GameObject:SetActive(true)
  locomotion.setGait(body, 'ON_FOOT')
  body.entity:DestroyAllEffect()
  for id = 1, played do if ended[id] ~= 1 then return ('effect %d ended %s times'):format(id, ended[id]) end end
  local same = createBody(18)
  actor.create('Player', same)
  same.modelInfo, same.weaponsInfo = body.modelInfo, body.weaponsInfo
  show(same, same.entity)
  for material in pairs(request.materials[request.modelId and 'whole' or 'parts']) do same.entity:AddOtherMat(material, 0) end
  same.entity:SetModelVisible(request.isVisible)
  same.entity:EnableXRay(request.throughWalls)
  for _, one in ipairs { body, same } do one.entity:SetFacialInfo(body.face) end
  body.entity:ChangeEquipState(0, false)
  body.entity:SkillChangeEquipInfo(0, false)
  return ''
end
