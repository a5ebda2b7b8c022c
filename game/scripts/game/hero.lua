-- The player's own figure. The scene has it; the server says where it begins, and hears where it goes.

local server = require "net.server"
local session = require "game.session"

-- Seconds between two reports on the way.
local interval = 0.2

local hero = {}
local id, figure, last, lastTime, speed

local function put(place)
  figure.Position = Vector3(place.x, place.y, place.z)
  figure.EulerAngles = Vector3(0, place.yaw, 0)
  last = figure.Position
end

local function report()
  if not figure or not alive(figure) then return end
  local now = Time.RealTime
  if now - lastTime < interval then return end

  local at = figure.Position
  local way = math.sqrt((at.X - last.X) ^ 2 + (at.Z - last.Z) ^ 2)
  if way < 0.01 and speed == 0 then return end
  speed = way < 0.01 and 0 or way / (now - lastTime)
  last, lastTime = at, now
  server.send(speed == 0 and "Stop" or "Move", { place = { x = at.X, y = at.Y, z = at.Z, yaw = figure.EulerAngles.Y }, speed = speed > 0 and speed or nil })
end

function hero.start()
  session.entered:Add(function(world)
    id, figure, lastTime, speed = world.self.id, GameObject.Find("Hero").Transform, Time.RealTime, 0
    put(world.self.place)
  end)
  -- The server does not believe that one could have come so far.
  server.on("Stop", function(news)
    if news.character == id then put(news.place) end
  end)
  -- Whoever falls comes to on the green.
  server.on("Fall", function(news)
    if news.character == id then server.send "Rise" end
  end)
  server.on("Rise", function(news)
    if news.character == id then put(news.place) end
  end)
  OnFrame:Add(report)
end

return hero
