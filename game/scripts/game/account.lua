-- The player's account and the list of game servers. Both come from the publisher's services.

local messages = require "core.messages"

local game = KX.AppFacade.gameManager

local account = {
  --- The game servers, sorted by their id in the publisher's directory, with name, ip and port.
  servers = {},

  --- Raised when the list of servers is loaded.
  serversLoaded = Event(),

  --- The publisher's notices in the publisher's order, with noticeTitle and noticeContent.
  notices = {},

  --- Raised when the publisher's notices are loaded.
  noticesLoaded = Event(),
}

-- The pending guest login, and the next one, which starts after its answer; nil for none. Only one is sent at a time, since answers don't say
-- which login they belong to.
local pending, nextLogin

local function start(login)
  pending, nextLogin = login, nil
  game:OnLoginByPlatform("Guest", login.name)
end

--- Handles the answer to the pending login: calls its callback, or starts the login that has replaced it.
--- @param result "success" or "failure"
local function finish(result)
  local answered = pending or {}
  pending = nil
  if nextLogin then start(nextLogin)
  elseif answered[result] then answered[result]() end
end

--- Logs in with the publisher as a guest of this name. Calls "success" or "failure" when the answer arrives, unless the login is cancelled or
--- replaced by a newer one.
function account.login(name, success, failure)
  local login = { name = name, success = success, failure = failure }
  if pending then nextLogin = login else start(login) end
end

--- Drops the callbacks of a pending login, so that its answer is ignored.
function account.cancelLogin()
  if pending then pending.success, pending.failure = nil, nil end
  nextLogin = nil
end

--- Requests the list of servers and the notices. The publisher sends them after a login, so this logs in as the last player, or else as a
--- guest, unless a login is already pending.
function account.requestServers()
  if not pending then game:OnLoginByPlatform "Auto" end
end

local function readDirectory()
  account.servers = {}
  for _, servers in pairs(KX.Utility.PUtil.serverLeafList) do
    for _, server in ipairs(servers) do table.insert(account.servers, server) end
  end
  table.sort(account.servers, function(one, other) return one.sid < other.sid end)
  account.serversLoaded:Run()
end

local function readNotices()
  local all = {}
  for _, notice in ipairs(KX.Utility.PUtil.vantkitNoticeDatas) do all[#all + 1] = notice end
  table.sort(all, function(one, other) return one.order < other.order end)
  for i, notice in ipairs(all) do all[i] = notice.textInfo end
  account.notices = all
  account.noticesLoaded:Run()
end

function account.start()
  messages.on("SDK_LOGIN_SUCCESS", function() finish "success" end)
  messages.on("SDK_EMPOWER_FAIL", function() finish "failure" end)
  messages.on("SDK_AUTOLOGIN_FAIL", function()
    if not pending then start { name = "" } end
  end)
  messages.on("SDK_VANTKIT_Dir_SUCCESS", readDirectory)
  messages.on("SDK_VANTKIT_NOTICE_DATA", readNotices)
end

return account
