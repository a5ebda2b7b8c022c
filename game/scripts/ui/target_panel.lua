-- The hero's target with its health, at the top of the screen.

local hud = require "ui.hud"
local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"
local target = require "game.target"

local panel = { onEscape = hud.onEscape }
local view, shown

local function show(entity)
  shown = nil
  parts.show(view, "Target", entity ~= nil)
  if not entity then return end
  parts.write(view, "Target/Name", entity.name or "")
  parts.get(view, "Target/Health/Fill", Skin).Role = entity.kind and SkinRole.Theirs or SkinRole.Ours
end

local function update()
  if not panels.isAnyOpen() and keys.wasPressed "target" then target.next() end
  local entity = target.body
  if not entity or entity.health == shown then return end
  shown = entity.health
  parts.get(view, "Target/Health", Slider).Value = entity.health / entity.mostHealth
  parts.write(view, "Target/Left", ("%d / %d"):format(entity.health, entity.mostHealth))
end

function panel.onCreate(made)
  view = made
  show(target.body)
  target.changed:Add(show)
  OnFrame:Add(update)
end

function panel.onDestroy()
  target.changed:Remove(show)
  OnFrame:Remove(update)
end

return panel
