-- Voice messages. They are recorded while a key is held, and played when a player clicks the line in the chat.

local chat = require "game.chat"

local manager = KX.AppFacade.voiceManager

-- The minimum and maximum length of a recording, in seconds. Shorter ones are taken for accidental key presses.
local minSeconds, maxSeconds = 0.4, 30

local voice = {
  --- When the current recording began; nil while there is none.
  since = nil,

  --- The id of the recording that is playing.
  heard = nil,

  --- Whether recording is impossible: there is no microphone, or no permission to use it.
  isMute = false,

  --- Raised when one of these has changed.
  changed = Event(),
}

local function onRecorded(isDone, name, _, seconds)
  if not isDone or seconds < minSeconds then return end
  manager:uploadFile(name, function(isSent, _, id)
    if isSent then chat.say("", id) end
  end)
end

--- Starts a recording.
function voice.speak()
  if voice.since or voice.isMute then return end
  voice.isMute = manager:startRecord(onRecorded) ~= 0
  if not voice.isMute then voice.since = Time.RealTime end
  voice.changed:Run()
end

--- Ends the recording and sends it.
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

--- Downloads and plays a recording, or stops it if it is playing. One that no longer exists is ignored.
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
    if voice.since and Time.RealTime - voice.since > maxSeconds then voice.finish() end
  end)
end

return voice
