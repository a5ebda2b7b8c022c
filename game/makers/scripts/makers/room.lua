-- A viewer for the game's content: lists of assets by kind, each with its own way to show them. In the developers' console, makers() opens
-- it, and makers.picture "well" saves a screenshot of the current asset.

local panels = require "ui.panels"
local scenes = require "scene.scenes"
local combat_config = require "game.combat_config"

local room = {}
local stands = {}

--- Adds a list of assets to the asset viewer: room.stand("Sounds", { list = { "wind" }, show = function(name) … end }).
--- @param stand "list" holds the entries or returns them; "show" is called with the selected one, and returns the object to display, if any
function room.stand(title, stand)
  stands[#stands + 1] = { title = title, list = stand.list, show = stand.show }
end

--- Saves a screenshot of the current asset, without the interface, as a file of that name among the player's screenshots.
function room.picture(name)
  local ui = KX.AppFacade.uiManager
  ui:HideAllUI()
  ui:ScreenShoot(name, "")
  local shownAgain = Time.FrameCount + 3
  local function wait()
    if Time.FrameCount < shownAgain then return end
    OnFrame:Remove(wait)
    ui:RestoreAllUI()
  end
  OnFrame:Add(wait)
end

scenes.ready:Add(function(name)
  if name ~= "makers" then return end
  local view = KX.DevTools.MakersRoom.Current
  for _, stand in ipairs(stands) do
    local list = type(stand.list) == "function" and stand.list() or stand.list
    view:Stand(stand.title, list, function(chosen) view:Show(stand.show(chosen)) end)
  end
end)

-- ---- Lists ----

--- Returns a list for room.stand: the prefabs whose path matches a pattern with wildcards. Selecting one shows an instance of it.
local function prefabs(pattern)
  return { list = function() return KX.DevTools.MakersRoom.Find(pattern) end, show = function(path) return Framework.ResourceManager.Instantiate(path) end }
end

room.stand("People and creatures", prefabs "character/*_skeleton.prefab")
room.stand("Things to wear", prefabs "item/*.prefab")
room.stand("Houses", prefabs "makers/houses/*")
room.stand("Props", prefabs "valley/props/*.prefab")
room.stand("Things of the world", prefabs "things/*.prefab")
room.stand("Effects", prefabs "effect/*.prefab")

local skills = {}
for name in pairs(combat_config.skills) do
  if type(name) == "string" then skills[#skills + 1] = name end
end
table.sort(skills)

--- Skills need a caster, so they are shown on the stage.
room.stand("Skills", { list = skills, show = function(name) kx.stage.play(name) end })

room.stand("Sounds", {
  list = KX.DevTools.MakersRoom.FindSounds,
  show = function(path)
    local object = GameObject(path)
    object:SetActive(false)
    object:AddComponent(SoundSource).Event = path
    return object
  end,
})

local opened

room.stand("Panels", {
  list = { "login_panel", "menu_panel", "settings_panel" },
  show = function(name)
    if opened and alive(opened) then panels.close(opened) end
    panels.open(name)
    opened = KX.AppFacade.uiManager:GetNormalListLast()
  end,
})

return setmetatable(room, { __call = function() scenes.open "makers" end })
