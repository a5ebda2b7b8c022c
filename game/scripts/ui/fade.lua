-- Lets a panel disappear softly.

local fade = {}

function fade.out(view, seconds, done)
  local group = view:GetComponent(CanvasGroup) or view.GameObject:AddComponent(CanvasGroup)
  group.Alpha = 1
  view:StartRoutine(function()
    -- The first frames of a new scene take long, and would swallow the fading.
    for _ = 1, 3 do coroutine.yield() end
    local start = Time.UnscaledTime
    repeat
      coroutine.yield()
      local share = math.min(1, (Time.UnscaledTime - start) / seconds)
      group.Alpha = 1 - share
    until share == 1
    done()
  end)
end

--- Has a panel that disappears stay after all.
function fade.stop(view)
  view:StopRoutines()
  local group = view:GetComponent(CanvasGroup)
  if group then group.Alpha = 1 end
end

return fade
