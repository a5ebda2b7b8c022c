-- Runs what a developer's console writes, line by line, and answers with the result. Only the client's settings open one.

local messages = require "core.messages"

local console = {}

-- What has come since the last end of a line.
local rest = ""

local function run(line)
  local chunk, problem = load("return " .. line, "=console")
  if not chunk then chunk, problem = load(line, "=console") end
  if not chunk then return "! " .. problem end
  local isDone, result = pcall(chunk)
  return (isDone and "" or "! ") .. tostring(result)
end

function console.start()
  messages.on("SOCKET_DATA", function(text)
    rest = rest .. text
    while true do
      local ending = rest:find("\n", 1, true)
      if not ending then return end
      local line = rest:sub(1, ending - 1)
      -- Gone before it runs: one that never ends is stopped, and must not come again with the next.
      rest = rest:sub(ending + 1)
      KX.FrameworkFacade.socketManager:SendString(run(line) .. "\n")
    end
  end)
end

return console
