-- Messages between the client and the scripts, by name.

local app = KX.AppFacade.instance
local events = {}

local messages = {}

--- Listens to a message. From the first listener on, the scripts get it in place of the client's own views.
function messages.on(name, listener)
  if not events[name] then
    events[name] = Event()
    app:RegisterLuaCommand { name }
  end
  events[name]:Add(listener)
end

--- Tells the client something. False when nobody there wanted to know.
function messages.send(name, body)
  return app:LuaSendMessageCommand(name, body)
end

--- The client calls this for every message that the scripts asked for, here or elsewhere.
function messages.deliver(name, body)
  if events[name] then events[name]:Run(body) end
end

return messages
