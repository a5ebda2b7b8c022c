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

-- Callbacks of the pending login; nil without one.
local onSuccess, onFailure

local function finish(action)
  onSuccess, onFailure = nil, nil
  if action then action() end
end

--- Logs in with the publisher as a guest of this name. Calls "success" or "failure" when the answer arrives, unless the login is cancelled.
function account.login(name, success, failure)
  onSuccess, onFailure = success, failure
  game:OnLoginByPlatform("Guest", name)
end

--- Drops the callbacks of a pending login, so that its answer is ignored.
function account.cancelLogin()
  onSuccess, onFailure = nil, nil
end

--- Requests the list of servers and the notices. The publisher sends them after a login, so this logs in as the last player, or else as a
--- guest.
function account.requestServers()
  game:OnLoginByPlatform "Auto"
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
  messages.on("SDK_LOGIN_SUCCESS", function() finish(onSuccess) end)
  messages.on("SDK_EMPOWER_FAIL", function() finish(onFailure) end)
  messages.on("SDK_AUTOLOGIN_FAIL", function() game:OnLoginByPlatform("Guest", "") end)
  messages.on("SDK_VANTKIT_Dir_SUCCESS", readDirectory)
  messages.on("SDK_VANTKIT_NOTICE_DATA", readNotices)
end

return account
