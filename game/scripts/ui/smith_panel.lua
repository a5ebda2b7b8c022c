-- The smith's panel: shows the blades one at a time on a turntable. The hero can take one as his weapon.

local Forge = require "ui.blade_preview"
local hero = require "game.hero"
local keys = require "core.keys"
local panels = require "ui.panels"
local parts = require "ui.parts"
local server = require "net.server"
local surround = require "ui.surround"
local wardrobe = require "game.wardrobe"

local manager = KX.AppFacade.uiManager

--- The width and height of the blade preview, as fractions of the screen.
local width, height = 0.5, 0.62

--- The speed at which the previewed blade turns, in degrees per second.
local turnSpeed = 35

local screen = { onEscape = panels.onEscape }
local view, forge
local chosen
local yaw = 0

local rack = wardrobe.find "weapon"

local function choose(number)
  chosen = (number - 1) % rack.count + 1
  forge:show(400 + chosen)
  parts.write(view, "Choice/Take/Text", "Take the " .. rack.titles[chosen])
end

local function take()
  local own = wardrobe.own()
  local wears = wardrobe.step(own, rack, chosen - wardrobe.choice(own, rack))
  wardrobe.keep(wears)
  wardrobe.dress(hero.body, wears)
  server.send("Wear", { wears = wears })
  ThemeSounds.Play(SoundRole.Taken)
  panels.close(view)
end

--- Shows or hides the HUD, which would cover the blade preview.
local function showHud(isShown)
  manager:GetParentPrefab("World").LocalScale = isShown and Vector3.One or Vector3.Zero
end

local function update(seconds)
  local all = view.Transform.Rect
  local hole = Rect(-all.Width * width / 2, -all.Height * height / 2, all.Width * width, all.Height * height)
  local _, bottom = surround(view, hole)
  parts.find(view, "Choice").AnchoredPosition = Vector2(0, bottom + 24)
  yaw = yaw + turnSpeed * seconds
  forge:turn(yaw)
  if not panels.isOnTop(view) then return end
  local step = keys.step("Right", "Left")
  if step then choose(chosen + step) end
  if keys.wasPressed "speak" then take() end
end

function screen.onCreate(made)
  view, forge = made, Forge.open(width, height)
  choose(wardrobe.choice(wardrobe.own(), rack))
  showHud(false)
  parts.onClick(view, "Choice/Before", function() choose(chosen - 1) end)
  parts.onClick(view, "Choice/Next", function() choose(chosen + 1) end)
  parts.onClick(view, "Choice/Take", take)
  for _, side in ipairs { "Left", "Right", "Above", "Below" } do parts.onClick(view, side, panels.escape) end
  OnFrame:Add(update)
end

function screen.onDestroy()
  OnFrame:Remove(update)
  forge:close()
  showHud(true)
end

return screen
