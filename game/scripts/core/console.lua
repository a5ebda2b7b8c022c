-- Runs what a developer's console writes, line by line, and answers with the result. Only the client's settings open one.

local messages = require "core.messages"

local console = {}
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
    for line in rest:gmatch "([^\n]*)\n" do KX.FrameworkFacade.socketManager:SendString(run(line) .. "\n") end
    rest = rest:match "[^\n]*$"
  end)
end

return console
