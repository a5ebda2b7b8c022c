-- The key of a session: known to this game, and to the server that it is sent to.

local alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+-"
local charactersOfId = 8

local session_key = {}

--- Sixteen characters that nobody can guess. They come out of new unique ids, since math.random can be guessed.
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
