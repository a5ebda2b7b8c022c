-- The developers' console: runs each line that it receives from a socket as Lua, and answers with the result. Only available if the
-- client's settings open it.

local messages = require "core.messages"

local console = {}

-- The received console input that has not run yet.
local buffer = ""

local function run(line)
  local chunk, problem = load("return " .. line, "=console")
  if not chunk then chunk, problem = load(line, "=console") end
  if not chunk then return "! " .. problem end
  local isDone, result = pcall(chunk)
  return (isDone and "" or "! ") .. tostring(result)
end

local function answer(text)
  KX.FrameworkFacade.socketManager:SendString(text .. "\n")
end

local runLines

-- Reports that the client has aborted a line that took too long, and runs the remaining lines. Called in the frame after that.
local function reportAbort()
  OnFrame:Remove(reportAbort)
  answer "! The line doesn't come to its end, and was stopped."
  runLines()
end

function runLines()
  while true do
    local ending = buffer:find("\n", 1, true)
    if not ending then return end
    local line = buffer:sub(1, ending - 1)
    -- Removes the line before it runs, so that an aborted line doesn't run again.
    buffer = buffer:sub(ending + 1)
    OnFrame:Add(reportAbort)
    local result = run(line)
    OnFrame:Remove(reportAbort)
    answer(result)
  end
end

function console.start()
  messages.on("SOCKET_DATA", function(text)
    buffer = buffer .. text
    runLines()
  end)
end

return console
