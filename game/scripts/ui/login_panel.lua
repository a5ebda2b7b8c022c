-- The title screen.

local boxes = require "ui.boxes"
local parts = require "ui.parts"
local panels = require "ui.panels"
local session = require "game.session"
local game_flow = require "game.game_flow"
local account = require "game.account"
local mirror = require "game.mirror"
local scenes = require "scene.scenes"
local queue = require "game.queue"

local prefs = KX.Utility.PrefsUtil
local lastName, lastServer = "VELMORA_NAME", "VELMORA_SERVER"

local login = {}
local view, enter, isOffered

local function setBusy(isBusy)
  parts.get(view, "Entrance/Name/Field", InputField).Interactable = not isBusy
  parts.get(view, "Entrance/Server/List", Dropdown).Interactable = not isBusy
  parts.get(view, "Entrance/Enter", UIButton).Interactable = not isBusy
  parts.write(view, "Entrance/Enter/Text", isBusy and "Entering…" or "Enter")
  parts.onClick(view, "Entrance/Enter", enter)
end

local function stopWaiting()
  session.leave()
  setBusy(false)
  parts.showNotice(view, nil)
end

local function onQueue(position, seconds)
  parts.showNotice(view, game_flow.explainQueue(position, seconds))
  parts.write(view, "Entrance/Enter/Text", "Stop waiting")
  parts.get(view, "Entrance/Enter", UIButton).Interactable = true
  parts.onClick(view, "Entrance/Enter", stopWaiting)
end

function enter()
  -- The panel opens before its scene is ready, and already receives keys.
  if not scenes.isReady then return end
  local field = parts.get(view, "Entrance/Name/Field", InputField)
  local name = field.Text:match "^%s*(.-)%s*$"
  if name == "" then
    parts.showNotice(view, "Tell us your name first.")
    EventSystem.Current:Select(field.GameObject)
    return
  end

  local server = account.servers[parts.get(view, "Entrance/Server/List", Dropdown).Value + 1]
  if not server then
    parts.showNotice(view, "No server is known yet. Try again in a moment.")
    return
  end
  prefs.SetString(lastName, name)
  prefs.SetString(lastServer, server.name)
  parts.showNotice(view, nil)
  setBusy(true)
  session.login(name, server)
end

local function onLost(reason)
  setBusy(false)
  parts.showNotice(view, game_flow.explain(reason))
end

--- Shows why the login was rejected, and selects the name field, since another name may be accepted.
local function onRefused(reason)
  onLost(reason)
  EventSystem.Current:Select(parts.find(view, "Entrance/Name/Field").GameObject)
end

local function showServers()
  local names, chosen = {}, 0
  for i, server in ipairs(account.servers) do
    names[i] = server.name
    if server.name == prefs.GetString(lastServer, "") then chosen = i - 1 end
  end
  local list = parts.get(view, "Entrance/Server/List", Dropdown)
  list.Options = names
  list.Value = chosen
end

local function showNews(number)
  local notice = account.notices[number or 1]
  parts.show(view, "News", notice ~= nil)
  if not notice then return end
  parts.write(view, "News/Title", notice.noticeTitle or "")
  parts.write(view, "News/Text", notice.noticeContent or "")
end

--- Opens the target of a link in a notice: another notice ("notice:2") or a web page.
local function follow(target)
  local number = tonumber(target:match "^notice:(%d+)$")
  if number then showNews(number)
  elseif target:find "^https?://" then KX.AppFacade.gameManager:OpenUrl(target, 1, false, false, "", false) end
end

--- Offers to install a new version, once per start of the game. Until it is installed, the game gets no other updates.
local function offerNewGame()
  if isOffered or not KX.Utility.PUtil.HasNewApk() then return end
  isOffered = true
  local text = "There is a new version of the game to install. This one still plays, but it isn't looked after any more."
  boxes.ask("A new version", text, "Play on", nil, "Get it", KX.Manager.PackageUpdater.OpenShop)
end

function login.onCreate(panel)
  view = panel
  showServers()
  account.serversLoaded:Add(showServers)
  parts.get(view, "News/Text", KX.Utility.RichText).onHrefClick = follow
  showNews()
  account.noticesLoaded:Add(showNews)
  account.requestServers()

  local field = parts.get(view, "Entrance/Name/Field", InputField)
  field.Text = prefs.GetString(lastName, "")
  field:add_Submitted(enter)
  EventSystem.Current:Select(field.GameObject)
  setBusy(false)
  parts.onClick(view, "Corner/Mirror", function() mirror.open() end)
  parts.onClick(view, "Corner/Settings", function() panels.open "settings_panel" end)
  parts.onClick(view, "Corner/Quit", KX.Utility.PUtil.QuitGame)
  session.refused:Add(onRefused)
  session.lost:Add(onLost)
  queue.moved:Add(onQueue)
  -- The player may have returned from the character editor and still be in the queue.
  if queue.position then
    setBusy(true)
    onQueue(queue.position, queue.seconds)
  end
  offerNewGame()
end

function login.onDestroy()
  account.serversLoaded:Remove(showServers)
  account.noticesLoaded:Remove(showNews)
  session.refused:Remove(onRefused)
  session.lost:Remove(onLost)
  queue.moved:Remove(onQueue)
end

return login
