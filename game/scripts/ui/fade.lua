-- Lets a panel appear or disappear softly.

local fade = {}

local function run(view, from, to, seconds, done)
  local group = view:GetComponent(CanvasGroup) or view.GameObject:AddComponent(CanvasGroup)
  group.Alpha = from
  view:StartRoutine(function()
    -- The first frames of a new scene take long, and would swallow the fading.
    for _ = 1, 3 do coroutine.yield() end
    local start = Time.UnscaledTime
    repeat
      coroutine.yield()
      local share = math.min(1, (Time.UnscaledTime - start) / seconds)
      group.Alpha = from + (to - from) * share
    until share == 1
    if done then done() end
  end)
end

function fade.out(view, seconds, done)
  run(view, 1, 0, seconds, done)
end

return fade
