-- The evening in the valley: which lanterns burn, and what stands open for it. The server tells it to all who play together.

local numbers = require "cfg.evening"
local server = require "net.server"
local session = require "game.session"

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

function evening.start()
  session.entered:Add(function()
    evening.burning = {}
    evening.changed:Run()
  end)
  server.on("Lit", function(news)
    evening.burning = {}
    for _, light in ipairs(news.lights) do evening.burning[light] = true end
    evening.changed:Run()
  end)
end

return evening
