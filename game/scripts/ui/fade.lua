-- Lets a panel disappear softly.

local fade = {}

--- For routines: goes on when nothing of the panel shows any more.
function fade.out(view, seconds)
  local group = view:GetComponent(CanvasGroup) or view.GameObject:AddComponent(CanvasGroup)
  -- The first frames of a new scene take long, and would swallow the fading.
  for _ = 1, 3 do coroutine.yield() end
  local start = Time.UnscaledTime
  repeat
    coroutine.yield()
    local share = math.min(1, (Time.UnscaledTime - start) / seconds)
    group.Alpha = 1 - share
  until share == 1
end

--- Has a panel that disappears stay after all.
function fade.undo(view)
  local group = view:GetComponent(CanvasGroup)
  if group then group.Alpha = 1 end
end

return fade
