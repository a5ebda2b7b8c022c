-- The hero's health in the upper left corner, with his buffs below.

local hero = require "game.hero"
local hud = require "ui.hud"
local parts = require "ui.parts"
local session = require "game.session"

local own = { onEscape = hud.onEscape }
local bar, left
local shown

local function update()
  local entity = hero.body
  local health = entity and entity.health or 0
  if health == shown then return end
  shown = health
  bar.Value = health / (entity and entity.mostHealth or 1)
  left.Text = ("%d / %d"):format(health, entity and entity.mostHealth or 0)
end

function own.onCreate(view)
  bar, left, shown = parts.get(view, "Hero/Health", Slider), parts.get(view, "Hero/Left", Label), nil
  parts.write(view, "Hero/Name", session.name or "")
  OnFrame:Add(update)
end

function own.onDestroy()
  OnFrame:Remove(update)
end

return own
