-- The entrance and the exits of the vaults below the watchtower. Each player has a private instance of them.

local actor = require "game.actor"
local scenes = require "scene.scenes"
local hero = require "game.hero"
local evening = require "game.evening"
local hud = require "ui.hud"
local objects = require "core.objects"
local evening_config = require "cfg.evening"

local PUtil = KX.Utility.PUtil

-- Seconds between two checks whether the hero is near the vaults' door or takes a passage to another scene.
local interval = 0.25

local vaults = {
  --- The position of the watchtower's door. Its Y is 0, not the height of the ground.
  gate = Vector3(evening_config.door[1], 0, evening_config.door[2]),
}

-- The distance at which the text on the watchtower's door is shown, in metres.
local textDistance = 6

-- The centre of the stairs from the vaults to the exit.
local stairs = Vector3(48, 0, 3)

local function distance(at, place) return ((at.X - place.X) ^ 2 + (at.Z - place.Z) ^ 2) ^ 0.5 end

local function toGate(at) return distance(at, vaults.gate) end

-- The portal from the vaults back to the valley, which opens after the boss's defeat; nil before.
local portal

--- The passages from the valley to the vaults and back, by the scene in which they begin: "isTaken" returns whether the hero takes the
--- passage at a position, and "go" opens the next scene.
local passages = {
  world = {
    isTaken = function(at) return PUtil.isSmallABDownloadFinished and evening.isOpen() and toGate(at) < 1.2 end,
    go = function() scenes.open "vaults" end,
  },
  vaults = {
    -- Whether the hero takes an exit: the top of the stairs, or the portal. Height alone doesn't tell, since he can also stand on debris.
    isTaken = function(at)
      return at.Y > 1.2 and distance(at, stairs) < 6 and not hero.body.entity:IsJumping() or portal and Vector3.Distance(at, portal.entity:GetClientPos()) < 0.9
    end,
    go = function() scenes.open "world" end,
  },
}

-- The updater, which also downloads the resources missing from a small installation package.
local downloads = KX.Manager.GameManager.usesurgelAndTorrin and KX.Manager.TorrinManager.Instance or KX.Manager.TargetResourcesUpdater.Instance

local passage
local nextCheck = 0

-- The text on the watchtower's door that the player was last shown; nil for none.
local text

--- Returns the text on the watchtower's door, or nil if the hero isn't near. It says whether the door is open, and if not, what is missing:
--- burning lanterns, or files that a small installation package lacks.
local function findText()
  if scenes.name ~= "world" or toGate(hero.place()) > textDistance then return end
  if downloads.isForNextStart then return "The door to the vaults is still shut. The rest of them comes when you next start the game" end
  if not PUtil.isSmallABDownloadFinished then
    if downloads.downloadProblem then return "The door to the vaults is still shut. " .. downloads.downloadProblem end
    local progress = downloads:GetTargetDownloadSize() / math.max(downloads:GetTargetTotalSize(), 0.01)
    return ("The door to the vaults is still shut. They are on their way: %d%%"):format(math.floor(progress * 100))
  end
  if not evening.isOpen() then
    return ("The door opens when %d lanterns burn in the valley. So far: %d"):format(evening_config.lanternsToOpen, evening.count())
  end
  return "The door to the vaults stands open. Everybody goes down alone"
end

local function writeOnDoor()
  local new = findText()
  if new ~= text then hud.notify(new) end
  text = new
end

local function check()
  if not passage or Time.RealTime < nextCheck then return end
  nextCheck = Time.RealTime + interval
  if not hero.body then return end
  writeOnDoor()
  if not passage.isTaken(hero.place()) then return end
  local taken = passage
  passage = nil
  taken.go()
end

--- Shows a random prop, such as a broken cart, or none, in each corridor cell of the vaults that has props.
local function placeDebris()
  local pieces = objects.find "DungeonLoader"
  for i = 0, pieces.ChildCount - 1 do
    local remains = pieces:GetChild(i):Find "Remains"
    local choice = math.random(0, 7)
    if remains and choice < remains.ChildCount then remains:GetChild(choice).GameObject:SetActive(true) end
  end
end

--- Spawns the portal that leads back to the valley.
function vaults.openPortal(place, yaw)
  portal = actor.create("Portal", { id = -60, position = { place.X, place.Y, place.Z, yaw }, modelId = 422, isItem = true, noAnim = true })
end

function vaults.start()
  scenes.leaving:Add(function() passage, portal = nil, nil end)
  scenes.ready:Add(function(name)
    passage = passages[name]
    if name == "vaults" then placeDebris() end
    if name == "world" and not PUtil.isSmallABDownloadFinished then downloads:StartSmallBundlesDownload() end
  end)
  OnFrame:Add(check)
end

return vaults
