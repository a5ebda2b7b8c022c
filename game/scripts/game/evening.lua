-- The evening in the valley: which lanterns burn, and what stands open for it. The server tells it to all who play together.

local hud = require "ui.hud"
local numbers = require "cfg.evening"
local server = require "net.server"
local session = require "game.session"
local scenes = require "scene.scenes"
local staging = require "game.staging"

local evening = {
  --- Which lanterns burn, by their numbers.
  burning = {},

  --- Lanterns were lit, or have all gone out.
  changed = Event(),
}

--- How many burn.
function evening.count()
  local count = 0
  for _ in pairs(evening.burning) do count = count + 1 end
  return count
end

--- Whether the tower lets one in.
function evening.isOpen()
  return evening.count() >= numbers.opens
end

-- Whoever has beaten the keeper sees the morning come, on the way out.
local sawMorning = true

local tower, hamlet, lake = Vector3(98, 27, 203), Vector3(150, 5, 120), Vector3(120, 0, 140)

local function showMorning()
  sawMorning = true
  staging.play("dawn", {
    { seconds = 7, from = tower + Vector3(6, 4, -7), to = tower + Vector3(16, 2, -22), at = hamlet, fov = 46 },
    { seconds = 6, from = Vector3(163, 6.5, 131), to = Vector3(158, 5, 129), at = Vector3(149, 3.5, 116), fov = 44 },
  })
end

function evening.start()
  server.on("Dawn", function(news)
    sawMorning = news.name ~= session.name
    hud.say((sawMorning and news.name .. " has beaten" or "You have beaten") .. " the keeper of the vaults. The night is over", 8)
  end)
  session.entered:Add(function()
    evening.burning = {}
    evening.changed:Run()
    if scenes.name == "world" and not sawMorning then showMorning() end
  end)
  server.on("Lit", function(news)
    evening.burning = {}
    for _, light in ipairs(news.lights) do evening.burning[light] = true end
    evening.changed:Run()
  end)
end

return evening
