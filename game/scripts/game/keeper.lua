-- The keeper of the vaults. He waits in his hall, and a grate closes it behind whoever comes in, until one of them has fallen.

local actor = require "game.actor"
local fight = require "game.fight"
local hero = require "game.hero"
local messages = require "core.messages"
local scenes = require "scene.scenes"
local session = require "game.session"
local staging = require "game.staging"
local vaults = require "game.vaults"

-- Half the side of the hall, of which the grate has to leave so much free, in metres.
local half, threshold = 9.4, 1.6

-- Who has fallen comes to so far from the middle of the hall, in metres: the keeper doesn't notice him there.
local safe = 20

-- How deep the grate lies below the floor, and how fast it moves, in metres and metres a second.
local depth, haste = 3, 9

local stage = KX.AppFacade.cutsceneManager

local keeper = {}

-- The hall and its grate, while one is in the vaults.
local hall, grate

-- Where the player was last when he was safe from him.
local refuge

-- Whether the player has met him since he came into the vaults, fights him, and has beaten him in this night.
local hasMet, isShut, isBeaten

local function place(x, y, z)
  local middle = hall.Position
  return Vector3(middle.X + x, middle.Y + y, middle.Z + z)
end

local function tell(spot, yaw)
  return { x = spot.X, y = spot.Y, z = spot.Z, yaw = yaw }
end

--- Has the server say who the hero is down here. He has yet to meet the keeper, perhaps once more.
local function arrive()
  isShut = false
  session.enterVaults(tell(hero.place(), hero.body.entity.positionAgent.EulerAngles.Y), refuge)
end

--- How he wakes.
local function wake()
  local function roar()
    for _, body in pairs(actor.all) do
      if body.kind and body.kind.name == "keeper" then body.entity:PlaySkillAnim("rouse", 0.2, 1, false) end
    end
    stage:ShakeCamera(true, "roar")
    messages.send "SHOW_SCREEN_EFF_WAVE"
  end
  staging.play("keeper", {
    { seconds = 2.6, from = place(8.4, 2.2, 2.5), to = place(3, 2.8, 3.5), at = place(-5, 1.4, 0) },
    { seconds = 2.8, from = place(-1.2, 0.5, 2.2), to = place(-0.6, 0.7, 1.4), at = place(-5, 1.6, 0), past = place(-5, 2.4, 0), fov = 50, begins = roar },
  })
end

--- Closes the hall behind the player, and lets the keeper come.
local function meet()
  isShut = true
  session.enterVaults(tell(hero.place(), 270), refuge, tell(place(-5, 0, 0), 90))
  if not hasMet then wake() end
  hasMet = true
end

--- Where he waits for the hero, in the middle of his hall; nil when he is met, or beaten.
function keeper.lair()
  return hall and not isShut and not isBeaten and hall.Position or nil
end

local function isInside(at)
  local middle = hall.Position
  return math.abs(at.X - middle.X) < half - threshold and math.abs(at.Z - middle.Z) < half
end

local function update(seconds)
  if not hero.body then return end
  if not isShut and Vector3.Distance(hero.place(), hall.Position) > safe then
    refuge.x, refuge.y, refuge.z, refuge.yaw = hero.body.entity:GetCurrentPositionXYZ()
  end
  if not isShut and not isBeaten and not hero.body.isDown and isInside(hero.place()) then meet() end
  local at = grate.LocalPosition
  local goal = isShut and 0 or -depth
  if at.Y == goal then return end
  if at.Y == 0 or at.Y == -depth then Sounds.PlayOnce("event:/Fx/Things/Grate", grate.Position) end
  local way = math.max(-haste * seconds, math.min(haste * seconds, goal - at.Y))
  grate.LocalPosition = Vector3(at.X, at.Y + way, at.Z)
end

--- The last blow lasts a moment longer.
local function onFall(body)
  if not hall or not body.kind or body.kind.name ~= "keeper" then return end
  isBeaten, isShut = true, false
  local at = body.entity:GetClientPos()
  messages.send("TIME_SCALE_MODE", { duration = 1.6, timeScale = 0.25, position = { at.X, at.Y + 1, at.Z, 0 } })
  vaults.openPortal(place(-7.5, 0, 0), 90)
end

--- Who gives up comes to on the way to the hall.
local function onRise(body)
  if hall and body == hero.body then isShut = false end
end

function keeper.start()
  scenes.ready:Add(function(name)
    if name ~= "vaults" then return end
    hall = GameObject.Find("Keeper's hall").Transform
    grate = hall:Find "Grate"
    refuge = tell(hero.place(), 0)
    hasMet, isBeaten = false, false
    arrive()
    OnFrame:Add(update)
  end)
  scenes.leaving:Add(function()
    OnFrame:Remove(update)
    hall = nil
  end)
  session.accepted:Add(function()
    if hall then arrive() end
  end)
  fight.fell:Add(onFall)
  fight.rose:Add(onRise)
end

return keeper
