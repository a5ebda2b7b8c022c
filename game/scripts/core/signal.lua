-- News that any number of listeners may want to hear.

local signal = {}
signal.__index = signal

function signal.new()
  return setmetatable({ listeners = {} }, signal)
end

function signal:on(listener)
  self.listeners[#self.listeners + 1] = listener
end

function signal:off(listener)
  for i, known in ipairs(self.listeners) do
    if known == listener then
      table.remove(self.listeners, i)
      return
    end
  end
end

--- Tells all who listen now, also when one of them leaves meanwhile.
function signal:tell(...)
  for _, listener in ipairs { table.unpack(self.listeners) } do listener(...) end
end

return signal
