-- Revive markers on the name plates of defeated players. Both are visible through walls.

local actor = require "game.actor"
local fight = require "game.fight"
local parts = require "ui.parts"
local name_plates = require "ui.name_plates"

local revive_markers = {}
local template

-- The revive markers of defeated players, by the tables of their entities.
local shown = {}

local function add(body)
  if not body.isDown or body.kind or body.isMainPlayer or shown[body] then return end
  shown[body] = parts.copy(template)
  local mark = shown[body]:GetComponent(KX.Manager.ReviveTargetItem)
  mark.holdTransform = name_plates.find(body).Transform
  mark:Init(body.entity)
end

local function remove(body)
  local mark = shown[body]
  shown[body] = nil
  if mark and alive(mark) then GameObject.Destroy(mark.GameObject) end
end

function revive_markers.start(view)
  template = parts.find(view, "Marks/Mark")
  for _, body in pairs(actor.all) do add(body) end
  actor.spawned:Add(add)
  actor.despawning:Add(remove)
  fight.defeated:Add(add)
  fight.revived:Add(remove)
end

function revive_markers.stop()
  actor.spawned:Remove(add)
  actor.despawning:Remove(remove)
  fight.defeated:Remove(add)
  fight.revived:Remove(remove)
  for body in pairs(shown) do remove(body) end
end

return revive_markers
