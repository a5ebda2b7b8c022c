-- The hero's health and skills at the lower edge, and the keys for all that he does with his hands and feet.

local chat = require "ui.chat"
local fight = require "game.fight"
local hero = require "game.hero"
local loot = require "game.loot"
local numbers = require "game.numbers"
local offers = require "game.offers"
local panels = require "ui.panels"
local parts = require "ui.parts"
local wounds = require "ui.wounds"

local combat = {}
local view, health

-- For each skill at hand, what shows how much of it has yet to come back.
local rests = {}

-- The moment from which on nobody needs the last news.
local saidUntil

local function say(text, seconds)
  parts.say(view, text)
  saidUntil = seconds and Time.RealTime + seconds
end

local function listen()
  if panels.isAnyOpen() or chat.isWriting() then return end
  for i, name in ipairs(fight.worn) do
    if Keyboard.WasPressed(Key["Digit" .. i]) then fight.use(name) end
  end
  if Keyboard.WasPressed(Key.Space) then hero.jump() end
  if not Keyboard.WasPressed(Key.F) then return end
  if hero.body.isDown then fight.giveUp() else offers.take() end
end

local function update()
  listen()
  health.Value = hero.body and hero.body.health and hero.body.health / hero.body.mostHealth or 1
  for i, name in ipairs(fight.worn) do
    rests[i].LocalScale = Vector3(1, fight.rest(numbers.skills[name]), 1)
  end
  if saidUntil and Time.RealTime > saidUntil then say(nil) end
end

local function onFall(body)
  if body == hero.body then
    say "You have fallen. Somebody may help you up, or press F to wake on the green"
  elseif not body.kind then
    say("Press F beside " .. body.name .. " to help", 6)
  end
end

local function onRise(body)
  if body == hero.body then say(nil) end
end

local function onFound(thing)
  say("You have found " .. thing.title, 4)
end

function combat.start(panel)
  view, health = panel, parts.get(panel, "Fight/Health", Slider)
  local template = parts.find(panel, "Fight/Skills/Skill")
  for i, name in ipairs(fight.worn) do
    local skill = i == 1 and template or parts.copy(template)
    skill:Find("Name"):GetComponent(Label).Text = i .. "\n" .. numbers.skills[name].title
    rests[i] = skill:Find "Rest"
  end
  wounds.start(panel)
  fight.fell:Add(onFall)
  fight.rose:Add(onRise)
  loot.found:Add(onFound)
  OnFrame:Add(update)
end

function combat.stop()
  OnFrame:Remove(update)
  fight.fell:Remove(onFall)
  fight.rose:Remove(onRise)
  loot.found:Remove(onFound)
  wounds.stop()
end

return combat
