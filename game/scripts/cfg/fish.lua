-- The parameters of fish schools, by the "fishType" of their place in a scene. The weights set the influence of each steering rule.

--- A school of many small fish that keep close together.
local minnows = {
  fishNum = 14, scale = 0.2, range = 1.2, maxSpeed = 0.7, maxTurnSpeed = 3, maxAcceleration = 1.6,
  findFriendDis = 2, toFriendsCenterWeight = 1.6, keepFriendDis = 0.35, keepFriendDisWeight = 2.2,
  keepCreaterWeight = 7, randWeight = 2.2, minCD = 0.1, maxCD = 0.4, escapeDis = 2.5, escapeWeight = 6,
}

--- A school of a few large, slow fish.
local carps = {
  fishNum = 5, scale = 0.55, range = 2, maxSpeed = 0.35, maxTurnSpeed = 1, maxAcceleration = 0.4,
  findFriendDis = 3, toFriendsCenterWeight = 0.3, keepFriendDis = 1, keepFriendDisWeight = 1,
  keepCreaterWeight = 3, randWeight = 1, minCD = 0.2, maxCD = 0.8, escapeDis = 2, escapeWeight = 4,
}

return { minnows, carps }
