-- What players say aloud. One speaks as long as one holds a key; the others hear it when they click the line.

local chat = require "game.chat"

local manager = KX.AppFacade.voiceManager

-- In seconds: what is shorter was a slip, and nobody listens for longer.
local shortest, longest = 0.4, 30

local voice = {
  --- Since when the player speaks; nothing while he doesn't.
  since = nil,

  --- The recording that is heard.
  heard = nil,

  --- There is no microphone, or it may not be used.
  isMute = false,

  --- One of these is different.
  changed = Event(),
}

local function onRecorded(isDone, name, _, seconds)
  if not isDone or seconds < shortest then return end
  manager:uploadFile(name, function(isSent, _, id)
    if isSent then chat.say("", id) end
  end)
end

--- Begins to listen to the player.
function voice.speak()
  if voice.since or voice.isMute then return end
  voice.isMute = manager:startRecord(onRecorded) ~= 0
  if not voice.isMute then voice.since = Time.RealTime end
  voice.changed:Run()
end

--- Sends what he has said.
function voice.finish()
  if not voice.since then return end
  voice.since = nil
  manager:stopRecord()
  voice.changed:Run()
end

local function play(id)
  local code = manager:playFile(id, function()
    if voice.heard ~= id then return end
    voice.heard = nil
    voice.changed:Run()
  end)
  if code ~= 0 then voice.heard = nil end
  voice.changed:Run()
end

--- Lets a recording be heard, or ends it. One that can't be had any more stays silent.
function voice.hear(id)
  if voice.heard == id then return manager:stopPlayFile() end
  voice.heard = id
  if manager:checkFileExits(id) then return play(id) end
  manager:downloadFile(id, id, function(isThere)
    if voice.heard ~= id then return end
    if isThere then return play(id) end
    voice.heard = nil
    voice.changed:Run()
  end)
end

function voice.start()
  OnFrame:Add(function()
    if voice.since and Time.RealTime - voice.since > longest then voice.finish() end
  end)
end

return voice
