-- What every state starts with. Gets the debug library and the functions of the host, which scripts themselves don't see.
local debug, host = ...
local error, ipairs, load, next, select, setmetatable, tostring, type, xpcall =
  error, ipairs, load, next, select, setmetatable, tostring, type, xpcall

-- ---- Failures ----

-- A function of the host can't raise an error from inside itself. It marks one of these to be closed and returns: then this runs,
-- with the host's frame already left.
local failure = {
  __close = function(failed)
    local message, place = failed[1], failed[2]
    if place > 0 then
      local call = debug.getinfo(2, "n")
      if call.namewhat == "method" then place = place - 1 end
      message = ("argument %d of '%s' %s"):format(place, call.name or "?", message)
    end
    error(message, 3)
  end,
}

local function report(message)
  return debug.traceback(type(message) == "string" and message or "error: " .. tostring(message), 2)
end

-- Reads and writes whose metamethods may fail run inside a protected call.
local function read(table, key)
  return table[key]
end

local function write(table, key, value)
  table[key] = value
end

-- pairs on a list or dictionary of the host walks over a copy.
local function pairsOf(collection)
  return next, host.copy(collection)
end

-- ---- Coroutines ----

-- The host wants to know which coroutine runs, to say where a script is that never ends.
local create, resume = coroutine.create, coroutine.resume

function coroutine.resume(thread, ...)
  return host.leave(host.enter(thread), resume(thread, ...))
end

local function pass(isDone, ...)
  if not isDone then error(..., 0) end
  return ...
end

function coroutine.wrap(action)
  local thread = create(action)
  return function(...)
    return pass(coroutine.resume(thread, ...))
  end
end

-- ---- Events ----

-- Actions that run one after the other. One that fails is reported and holds up no other.
local event = {}
event.__index = event

function Event()
  return setmetatable({ actions = {} }, event)
end

-- With an owner the action gets it as first argument: OnFrame:Add(self.update, self).
function event:Add(action, owner)
  local actions = table.move(self.actions, 1, #self.actions, 1, {})
  actions[#actions + 1] = { action = action, owner = owner }
  self.actions = actions
end

function event:Remove(action, owner)
  local left = {}
  for _, entry in ipairs(self.actions) do
    if entry.action == action and entry.owner == owner then entry.isRemoved = true else left[#left + 1] = entry end
  end
  self.actions = left
end

function event:Run(...)
  for _, entry in ipairs(self.actions) do
    if not entry.isRemoved then
      local isDone, problem
      if entry.owner == nil then
        isDone, problem = xpcall(entry.action, report, ...)
      else
        isDone, problem = xpcall(entry.action, report, entry.owner, ...)
      end
      if not isDone then host.fail(problem) end
    end
  end
end

OnFixedStep = Event()
OnFrame = Event()
OnLateFrame = Event()

-- ---- Scripts ----

-- Whether there is something: a handle is never nil, but its object may be destroyed.
alive = host.alive

function print(...)
  local words = {}
  for i = 1, select("#", ...) do words[i] = tostring((select(i, ...))) end
  host.print(table.concat(words, "\t"))
end

-- Only text: a compiled chunk can be made to break out of Lua.
function _G.load(chunk, name, _, ...)
  return load(chunk, name, "t", ...)
end

local loaded = {
  -- Messages of protocol buffers as tables.
  pb = {
    load = host.loadProtocol,
    loadfile = host.loadProtocolFile,
    encode = host.encode,
    decode = host.decode,
    enum = host.enumeration,
  },
  -- The same from an address (message type, address, size), inside the memory that is lent for the call.
  ["pb.unsafe"] = { decode = host.decodeLent },
}

-- Runs the script of a module once and gives what it returned.
function require(name)
  local module = loaded[name]
  if module == nil then
    loaded[name] = true
    local chunk, problem = host.find(name)
    if not chunk then
      loaded[name] = nil
      error(problem, 2)
    end
    module = chunk(name)
    if module == nil then module = true end
    loaded[name] = module
  end
  return module
end

function dofile(name)
  local chunk, problem = host.find(name)
  if not chunk then error(problem, 2) end
  return chunk()
end

loadfile = nil
string.dump = nil
os = { time = os.time, clock = os.clock, date = os.date, difftime = os.difftime }

return failure, report, read, write, pairsOf
