-- Changes one of four characters at random, also to missing models, without waiting for the last change.
local actor, wardrobe = require 'game.actor', require 'game.wardrobe'
math.randomseed(7)
local places, made = wardrobe.slots, 0
function change()
  local id = 20 + math.random(4)
  local body, way = actor.all[id], math.random(12)
  if not body then
    made = made + 1
    body = { id = id, position = { 152, 0, 118, 90 } }
    wardrobe.dress(body, { 401 })
    actor.create('Player', body)
  elseif way <= 6 then
    wardrobe.dress(body, wardrobe.step(body.wears, places[math.random(#places)], math.random(3)))
  elseif way == 7 then
    body.modelInfo.head, body.modelInfo.eyeball, body.weaponsInfo[1].modelId = 99, 99, 499
    body.entity:ChangeModel(body)
  elseif way == 8 then
    body.entity.modelView:SetModelVisible(math.random(2) == 1)
  elseif way == 9 then
    body.entity:ChangeEquipState(0, math.random(2) == 1)
  elseif way == 10 then
    require('core.messages').send('HIGHLIGHT_MODEL', { id = id, duration = 0.1 })
  elseif way == 11 then
    body.modelInfo, body.modelId = nil, 301
    body.entity:ChangeModel(body)
    body.modelId = nil
  elseif math.random(4) == 1 then
    body:destroy()
  end
end
