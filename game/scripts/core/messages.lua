-- Messages between the client and the scripts, by name.

local app = KX.AppFacade.instance
local events = {}

local messages = {}

--- Subscribes to a message. From the first subscriber on, the client sends the message to the scripts instead of its own views.
function messages.on(name, listener)
  if not events[name] then
    events[name] = Event()
    app:RegisterLuaCommand { name }
  end
  events[name]:Add(listener)
end

--- Sends a message to its subscribers in the C# code. It reaches nobody if scripts are subscribed to it, too. Returns false if there is no
--- subscriber at all.
function messages.send(name, body)
  return app:LuaSendMessageCommand(name, body)
end

--- Called by the client for every message that it sends to the scripts. Does nothing without a subscriber.
function messages.deliver(name, body)
  if events[name] then events[name]:Run(body) end
end

return messages
