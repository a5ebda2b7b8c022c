-- The others in the valley, as the server tells of them.

local signal = require "core.signal"
local server = require "net.server"
local session = require "game.session"

local characters = {
  --- By their ids: name, where the server last saw them, and their figures.
  all = {},

  --- Somebody comes into sight; with the character.
  came = signal.new(),

  --- Somebody is gone; with the id.
  left = signal.new(),
}

local function add(news)
  characters.all[news.id] = { id = news.id, name = news.name, place = news.place }
  characters.came:tell(characters.all[news.id])
end

local function remove(id)
  if not characters.all[id] then return end
  characters.left:tell(id)
  characters.all[id] = nil
end

local function clear()
  for id in pairs(characters.all) do remove(id) end
end

function characters.placeOf(id)
  return characters.all[id].place
end

local function onMove(news)
  local character = characters.all[news.character]
  if character then character.place = news.place end
end

session.entered:on(function(world)
  clear()
  for _, character in ipairs(world.near) do add(character) end
end)
server.on("Appear", function(news) add(news.character) end)
server.on("Leave", function(news) remove(news.character) end)
server.on("Move", onMove)
server.on("Stop", onMove)

return characters
