-- Creates the encryption key of a session. The client sends it to the server; no one else knows it.

local alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+-"
local charactersOfId = 8

local session_key = {}

--- Returns sixteen unpredictable characters. They are taken from new unique ids, since math.random is predictable.
function session_key.create()
  local characters = {}
  for _ = 1, 2 do
    local id = math.tointeger(KX.Utility.PUtil.Guid())
    for i = 0, charactersOfId - 1 do
      local place = (id >> i * 6 & 63) + 1
      characters[#characters + 1] = alphabet:sub(place, place)
    end
  end
  return table.concat(characters)
end

return session_key
