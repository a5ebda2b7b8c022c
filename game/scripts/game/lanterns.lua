-- The lanterns that one sees, and lights.

local actor = require "game.actor"
local evening = require "game.evening"
local numbers = require "cfg.evening"
local offers = require "game.offers"
local scenes = require "scene.scenes"
local server = require "net.server"

local lanterns = {}

-- Their objects, by their numbers, where there are any.
local posts = {}

local function show()
  for id, post in pairs(posts) do
    -- The title shows the valley as it should be.
    post:Find("Flame").GameObject:SetActive(scenes.name == "login" or evening.burning[id] == true)
  end
end

local function find()
  posts = {}
  local all = GameObject.Find "Lanterns"
  if not all then return end
  for _, lantern in ipairs(numbers.lanterns) do posts[lantern.id] = all.Transform:Find(tostring(lantern.id)) end
  show()
end

--- Whether a creature stands too near to a place.
local function isHaunted(place)
  for _, body in pairs(actor.all) do
    if body.kind and not body.isDown and Vector3.Distance(body.entity:GetClientPos(), place) < numbers.calm then return true end
  end
end

--- The dark lantern that one could light from a place.
local function offer(at)
  for id, post in pairs(posts) do
    if not evening.burning[id] and Vector3.Distance(post.Position, at) < offers.reach then
      if isHaunted(post.Position) then return "The mist is too near to light the lantern" end
      return "Light the lantern", function() server.send("Lit", { lights = { id } }) end
    end
  end
end

function lanterns.start()
  scenes.ready:Add(find)
  scenes.leaving:Add(function() posts = {} end)
  evening.changed:Add(show)
  offers.add(offer)
end

return lanterns
