-- The lanterns that one sees, and lights.

local actor = require "game.actor"
local effects = require "game.effects"
local evening = require "game.evening"
local hero = require "game.hero"
local numbers = require "cfg.evening"
local offers = require "game.offers"
local scenes = require "scene.scenes"
local server = require "net.server"
local sky = require "game.sky"
local vaults = require "game.vaults"

-- From the gesture until the hand is at the lamp, and until one may try again, in seconds.
local reaches = 0.7
local patience = 2

-- From the chord of the lantern that opens the tower until its bell is heard, and from one stroke to the next, in seconds.
local ringing = 2
local stroke = 3.6

-- How often the bell strikes.
local strokes = 3

-- Between these hours the light on the tower is out. The morning is seen from right beside it.
local dawn = 5
local dusk = 17

local lanterns = {}

-- Their objects, by their numbers, and the light on the tower, where there are any.
local posts, beacon = {}, nil

-- Until when the hero's hand is on its way.
local busy = 0

-- Whether the light on the tower is out for the day.
local isDay = false

local function show()
  -- The title shows the valley as it should be.
  local isTitle = scenes.name == "login"
  for id, post in pairs(posts) do post:Find("Flame").GameObject:SetActive(isTitle or evening.burning[id] == true) end
  if beacon then beacon:Find("Flame").GameObject:SetActive(evening.isOpen() and not isDay) end
end

local function followHour()
  local isNow = sky.hour() > dawn and sky.hour() < dusk
  if isNow == isDay then return end
  isDay = isNow
  show()
end

local function find()
  posts = {}
  local all, light = GameObject.Find "Lanterns", GameObject.Find "Beacon"
  beacon = light and light.Transform
  if not all then return end
  for _, lantern in ipairs(numbers.lanterns) do posts[lantern.id] = all.Transform:Find(tostring(lantern.id)) end
  show()
end

--- Where the lamp of a lantern hangs.
function lanterns.lamp(id)
  return posts[id]:Find("Flame/Light").Position
end

--- Whether a creature stands too near to a place.
local function isHaunted(place)
  for _, body in pairs(actor.all) do
    if body.kind and not body.isDown and Vector3.Distance(body.entity:GetClientPos(), place) < numbers.calm then return true end
  end
end

--- The hero reaches up to the lamp. It burns when the server says so.
local function light(id)
  local body, lamp = hero.body, lanterns.lamp(id)
  busy = Time.GameTime + patience
  -- Else a way that he has found by himself would lead him on.
  body.entity:StopNavi()
  body.entity:SetAgentLookAt(lamp.X, hero.place().Y, lamp.Z, 0)
  body.entity:SetAnimTrigger("light", true)
  server.send("Act", { action = "light" })
  body.entity:StartRoutine(function()
    coroutine.yield(WaitSeconds(reaches))
    server.send("Lit", { lights = { id } })
  end)
end

--- The dark lantern that one could light from a place.
local function offer(at)
  for id, post in pairs(posts) do
    if not evening.burning[id] and Vector3.Distance(post.Position, at) < offers.reach and Time.GameTime > busy then
      if isHaunted(post.Position) then return "The mist is too near to light the lantern" end
      return "Light the lantern", function() light(id) end
    end
  end
end

--- The bell below the tower, which is heard in the whole valley.
local function ring()
  coroutine.yield(WaitSeconds(ringing))
  for _ = 1, strokes do
    Sounds.PlayOnce("event:/Fx/Things/Bell", Vector3(vaults.gate.X, hero.place().Y, vaults.gate.Z))
    coroutine.yield(WaitSeconds(stroke))
  end
end

--- Somebody has lit one of them.
local function onLit(id, count)
  if not posts[id] or not hero.body then return end
  local lamp = lanterns.lamp(id)
  busy = 0
  effects.light(hero.body, lamp)
  hero.body.entity:PlayAudioAt("event:/Fx/Things/Lantern", lamp.X, lamp.Y, lamp.Z, { Burning = count }, false, 0, 0, 0)
  if count == numbers.opens then hero.body.entity:StartRoutine(ring) end
end

function lanterns.start()
  scenes.ready:Add(find)
  scenes.leaving:Add(function() posts, beacon = {}, nil end)
  evening.changed:Add(show)
  OnFrame:Add(followHour)
  evening.lit:Add(onLit)
  offers.add(offer)
end

return lanterns
