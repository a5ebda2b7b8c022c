-- Buffs: temporary effects on an entity, good or bad. The server sends their start; they end by themselves.

local actor = require "game.actor"
local fight = require "game.fight"
local hero = require "game.hero"
local messages = require "core.messages"
local combat_config = require "game.combat_config"
local server = require "net.server"
local target = require "game.target"

local clock = KX.AppFacade.gameManager

local buffs = {}

--- Sends the buffs of the hero and the target to the interface, whose labels count down by themselves.
local function show()
  messages.send("UPDATE_PLAYER_BUFFS", hero.body and hero.body.buffs or {})
  messages.send("UPDATE_TARGET_BUFFS", target.body and target.body.buffs or {})
end

function hero.Hero:refreshBuffsInfo()
  show()
end

--- Adds a received buff to its entity's table, the most recent one first. Replaces one of the same kind, and removes those that have ended.
local function onBuff(message)
  local entity, kind, now = actor.all[message.character], combat_config.buffs[message.kind], clock:GameTime()
  if not entity or not kind then return end
  local all = { { name = kind.title, time = now, lastTime = kind.seconds } }
  for _, buff in ipairs(entity.buffs or {}) do
    if buff.name ~= kind.title and buff.time + buff.lastTime > now then all[#all + 1] = buff end
  end
  entity.buffs = all
  show()
end

function buffs.start()
  server.on("Buff", onBuff)
  fight.defeated:Add(function(entity)
    entity.buffs = nil
    show()
  end)
  target.changed:Add(show)
end

return buffs
