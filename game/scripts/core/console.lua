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

local function answer(text)
  KX.FrameworkFacade.socketManager:SendString(text .. "\n")
end

local work

-- A line that never ends is stopped, and takes along whoever waits for it. So the next frame answers.
local function giveUp()
  OnFrame:Remove(giveUp)
  answer "! The line doesn't come to its end, and was stopped."
  work()
end

function work()
  while true do
    local ending = rest:find("\n", 1, true)
    if not ending then return end
    local line = rest:sub(1, ending - 1)
    -- Gone before it runs: it must not come again with the next.
    rest = rest:sub(ending + 1)
    OnFrame:Add(giveUp)
    local result = run(line)
    OnFrame:Remove(giveUp)
    answer(result)
  end
end

function console.start()
  messages.on("SOCKET_DATA", function(text)
    rest = rest .. text
    work()
  end)
end

return console
