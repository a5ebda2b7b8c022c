-- Messages between the client and the scripts, by name.

local app = KX.AppFacade.instance
local listeners = {}

local messages = {}

--- Listens to a message. From the first listener on, the scripts get it in place of the client's own views.
function messages.on(name, listener)
  if not listeners[name] then
    listeners[name] = {}
    app:RegisterLuaCommand { name }
  end
  table.insert(listeners[name], listener)
end

--- Tells the client something. False when nobody there wanted to know.
function messages.send(name, body)
  return app:LuaSendMessageCommand(name, body)
end

--- The client calls this for every message that somebody here listens to.
function messages.deliver(name, body)
  for _, listener in ipairs(listeners[name]) do listener(body) end
end

return messages
