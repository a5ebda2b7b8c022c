-- The prelude runs first in each Lua state. Its arguments are the debug library and the host's C# functions: both are hidden from scripts.
local debug, host = ...
local error, ipairs, load, next, select, setmetatable, tostring, type, xpcall =
  error, ipairs, load, next, select, setmetatable, tostring, type, xpcall
local traceback, huge, toInteger = debug.traceback, math.huge, math.tointeger

-- ---- Errors from C# ----

-- The metatable of errors from C#. A C# function can't raise a Lua error itself. Instead it leaves such a value for Lua to close: that raises the
-- error.
local failure = {
  __close = function(failed)
    local message, place = failed[1], failed[2]
    if place > 0 then
      local call = debug.getinfo(2, "n")
      if call.namewhat == "method" then place = place - 1 end
      message = call.name == "newindex" and "the value " .. message or ("argument %d of '%s' %s"):format(place, call.name or "?", message)
    end
    error(message, 3)
  end,
}

local function report(message)
  return traceback(type(message) == "string" and message or "error: " .. tostring(message), 2)
end

-- Read and write table fields for the host. It calls these functions in protected mode, since metamethods may fail.
local function read(table, key)
  return table[key]
end

local function write(table, key, value)
  table[key] = value
end

-- Implements pairs for a C# list or dictionary: iterates over a copy.
local function pairsOf(collection)
  return next, host.copy(collection)
end

-- ---- Coroutines ----

-- Lua's original functions. resume and wrap are replaced below: the host has to know which coroutine runs, to read its call stack.
local create, resume = coroutine.create, coroutine.resume

function coroutine.resume(thread, ...)
  return host.leave(host.enter(thread), resume(thread, ...))
end

local function pass(isDone, ...)
  if not isDone then error(..., 0) end
  return ...
end

-- Lua's original function. It is replaced like resume, since closing a coroutine can run code in it (__close).
local close = coroutine.close

function coroutine.close(thread)
  return host.leave(host.enter(thread), close(thread))
end

function coroutine.wrap(action)
  local thread = create(action)
  return function(...)
    return pass(coroutine.resume(thread, ...))
  end
end

-- ---- Functions that could run for ever ----

-- The watchdog can stop a script only between two instructions, and so never inside a library function of Lua. So none of these may run
-- for long by itself, or call another of them repeatedly: the functions that can are wrapped in Lua here.

local collect = collectgarbage

function collectgarbage(...)
  return collect(...)
end

-- Lua's original functions. insert, remove, concat and move are replaced below to limit the number of elements, since a __len metamethod may
-- return any length; sort is replaced so that the watchdog can stop it.
local insert, concat, sort, move, metatable = table.insert, table.concat, table.sort, table.move, debug.getmetatable
local mostElements = 1e8

function table.move(from, first, last, to, into)
  if last - first > mostElements then error("too many elements to move", 2) end
  return move(from, first, last, to, into)
end

local function checkPlace(place, length, name)
  if place < 1 or place > length + 1 then error(("bad argument #2 to '%s' (position out of bounds)"):format(name), 3) end
  if length - place > mostElements then error("too many elements to move", 3) end
end

function table.insert(list, ...)
  local place, value = ...
  place = select("#", ...) == 2 and toInteger(place)
  if not place then return insert(list, ...) end
  -- Read only once, since a __len metamethod may return another length each time.
  local length = #list
  checkPlace(place, length, "insert")
  move(list, place, length, place + 1)
  list[place] = value
end

function table.remove(list, place)
  local length = #list
  place = toInteger(place or length) or error("bad argument #2 to 'remove' (integer expected)", 2)
  if place ~= length then checkPlace(place, length, "remove") end
  local value = list[place]
  move(list, place + 1, length, place)
  list[place > length and place or length] = nil
  return value
end

function table.concat(list, between, first, last)
  last = last or #list
  if last + 0.0 - (first or 1) > mostElements then error("too many elements to concatenate", 2) end
  return concat(list, between, first, last)
end

local function isLess(one, other)
  return one < other
end

function table.sort(list, isBefore)
  -- The watchdog can stop a sort only while it runs a comparison in Lua.
  if metatable(list) or #list > 1e6 then
    local given = isBefore or isLess
    isBefore = function(one, other) return given(one, other) end
  end
  return sort(list, isBefore)
end

-- Lua's original functions. The replacements for find, match, gmatch and gsub raise an error if a search would take too long.
local find, match, gmatch, gsub, rep = string.find, string.match, string.gmatch, string.gsub, string.rep

-- The text length up to which a search is fast, by the number of repetitions, back references and %b in its pattern.
local lengths = { [0] = huge, 10000, 800, 220, 100, 60, 40, 30, 25 }
local harmless, known = {}, 0

local function learn(pattern)
  if type(pattern) ~= "string" then return huge end
  local _, repeats = gsub(pattern, "[-*+?]", "")
  local _, jumps = gsub(pattern, "%%[b1-9]", "")
  if known == 1000 then harmless, known = {}, 0 end
  known = known + 1
  local longest = lengths[repeats + jumps] or 0
  -- A long pattern takes its time at each character.
  if #pattern > 50 then longest = (longest < 1e9 and longest or 1e9) * 50 / #pattern end
  harmless[pattern] = longest
  return harmless[pattern]
end

-- Raises an error if a search would take too long. isAll: whether it searches for all matches, not only for the first.
local function check(text, pattern, init, isAll)
  local longest = harmless[pattern] or learn(pattern)
  if longest < huge and #(text .. "") > longest then host.try(text, pattern, init, isAll) end
end

function string.find(text, pattern, init, isPlain)
  if isPlain then
    if #(pattern .. "") > 1000 and #(text .. "") * #pattern > 1e11 then error("this text search takes too long", 2) end
  elseif harmless[pattern] ~= huge then
    check(text, pattern, init, false)
  end
  return find(text, pattern, init, isPlain)
end

function string.match(text, pattern, init)
  if harmless[pattern] ~= huge then check(text, pattern, init, false) end
  return match(text, pattern, init)
end

function string.gmatch(text, pattern, init)
  if harmless[pattern] ~= huge then
    -- Here, a ^ at the start is no anchor, but an ordinary character.
    check(text, type(pattern) == "string" and gsub(pattern, "^%^", "%%^") or pattern, init, true)
  end
  return gmatch(text, pattern, init)
end

function string.gsub(text, pattern, replacement, most)
  if harmless[pattern] ~= huge then check(text, pattern, 1, true) end
  return gsub(text, pattern, replacement, most)
end

-- With an empty text, Lua's original would loop as often as count says.
function string.rep(text, count, between)
  if text == "" and (between or "") == "" then return "" end
  return rep(text, count, between)
end

-- ---- Events ----

-- The class of events, which call subscribed actions. An action that fails is reported, and the others still run.
local event = {}
event.__index = event

function Event()
  return setmetatable({ actions = {} }, event)
end

-- Subscribes an action. An owner is passed to it as first argument: OnFrame:Add(self.update, self).
function event:Add(action, owner)
  if action == nil then error("the action to subscribe is nil", 2) end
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

-- Whether an object exists: a handle is never nil, but its object may be destroyed.
alive = host.alive

function print(...)
  local words = {}
  for i = 1, select("#", ...) do words[i] = tostring((select(i, ...))) end
  host.print(table.concat(words, "\t"))
end

-- Like Lua's own function, but accepts only source text: manipulated bytecode can break out of the sandbox.
function _G.load(chunk, name, _, ...)
  if type(chunk) == "function" then
    local read = chunk
    chunk = function() return read() end
  end
  return load(chunk, name, "t", ...)
end

local loaded = {
  -- The module "pb": encodes and decodes protocol buffers as tables.
  pb = {
    load = host.loadProtocol,
    loadfile = host.loadProtocolFile,
    encode = host.encode,
    decode = host.decode,
    enum = host.enumeration,
  },
  -- Decodes from an address (message type, address, size), in the native memory that is mapped for the call.
  ["pb.unsafe"] = { decode = host.decodeMapped },
}

-- The metatable with which require stores a module's result when it ends. After an error the result is nil, so that the next require runs the
-- script again.
local attempt = { __close = function(self) loaded[self.name] = self.module end }

-- Runs the script of a module once and returns its result.
function require(name)
  local module = loaded[name]
  if module == nil then
    loaded[name] = true
    local made <close> = setmetatable({ name = name }, attempt)
    local chunk, problem = host.find(name)
    if not chunk then error(problem, 2) end
    module = chunk(name)
    if module == nil then module = true end
    made.module = module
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
