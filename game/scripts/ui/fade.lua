-- Lets a panel appear or disappear softly.

local fade = {}

local function run(view, from, to, seconds, done)
  local group = view:GetComponent(CanvasGroup) or view.GameObject:AddComponent(CanvasGroup)
  group.Alpha = from
  local start = Time.UnscaledTime
  view:StartRoutine(function()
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
