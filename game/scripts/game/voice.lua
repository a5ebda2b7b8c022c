-- Voice messages. They are recorded while a key is held, and played when a player clicks the line in the chat.

local chat = require "game.chat"

local manager = KX.AppFacade.voiceManager

-- The minimum and maximum length of a recording, in seconds. Shorter ones are taken for accidental key presses.
local minSeconds, maxSeconds = 0.4, 30

local voice = {
  --- When the current voice recording began; nil while there is none.
  since = nil,

  --- The id of the recording that is playing or being downloaded for playback; nil for none.
  playing = nil,

  --- Whether a recording couldn't start, because the microphone is missing or not permitted. No further one is tried then.
  isMute = false,

  --- Raised when a recording or a playback has started, failed or ended.
  changed = Event(),
}

local function onRecorded(isDone, name, _, seconds)
  if not isDone or seconds < minSeconds then return end
  manager:uploadFile(name, function(isSent, _, id)
    if isSent then chat.send("", id) end
  end)
end

--- Starts to record a voice message for the chat.
function voice.startRecording()
  if voice.since or voice.isMute then return end
  voice.isMute = manager:startRecord(onRecorded) ~= 0
  if not voice.isMute then voice.since = Time.RealTime end
  voice.changed:Run()
end

--- Ends the recording, and sends it to the chat unless it is too short.
function voice.stopRecording()
  if not voice.since then return end
  voice.since = nil
  manager:stopRecord()
  voice.changed:Run()
end

-- The number of clicks on recordings so far. The callbacks of earlier clicks are ignored, since the same recording may be playing again.
local clicks = 0

local function endPlayback()
  voice.playing = nil
  voice.changed:Run()
end

local function play(id)
  local click = clicks
  local code = manager:playFile(id, function()
    if click == clicks then endPlayback() end
  end)
  if code ~= 0 then voice.playing = nil end
  voice.changed:Run()
end

--- Downloads and plays a recording, in place of the previous one. Stops it if it is playing or being downloaded already. One that no longer
--- exists is ignored.
function voice.togglePlayback(id)
  clicks = clicks + 1
  local click, isCurrent = clicks, voice.playing == id
  if voice.playing then manager:stopPlayFile() end
  if isCurrent then return endPlayback() end
  voice.playing = id
  if manager:checkFileExits(id) then return play(id) end
  voice.changed:Run()
  local code = manager:downloadFile(id, id, function(isThere)
    if click ~= clicks then return end
    if isThere then play(id) else endPlayback() end
  end)
  if code ~= 0 then endPlayback() end
end

function voice.start()
  OnFrame:Add(function()
    if voice.since and Time.RealTime - voice.since > maxSeconds then voice.stopRecording() end
  end)
end

return voice
