-- A paper by the first lantern that shows what the player has painted, also in later sessions.

local evening = require "game.evening"
local interactions = require "game.interactions"
local objects = require "core.objects"
local panels = require "ui.panels"
local scenes = require "scene.scenes"

--- The file in which the client stores the player's painting.
local file = "MakeWish/MakeWishPic.png"

local sign = {}
local board

--- Shows the player's last painting, if any, on the paper by the first lantern.
function sign.show()
  if not board or not KX.Utility.PUtil.CheckFileExit(file) then return end
  local painting = objects.child(board, "Sign")
  painting.GameObject:SetActive(true)
  for i = 0, painting.ChildCount - 1 do KX.AppFacade.uiManager:LoadPngByIO(file, objects.child(painting:GetChild(i), "Picture"):GetComponent(RawImage)) end
end

function sign.start()
  scenes.ready:Add(function()
    local found = GameObject.Find "Paper by the first lantern"
    board = found and found.Transform
    sign.show()
  end)
  scenes.leaving:Add(function() board = nil end)
  interactions.add(function(at)
    -- Only after a lantern was lit.
    if next(evening.burning) and board and Vector3.Distance(at, board.Position) < interactions.reach then
      return "Paint a sign", function() panels.open "paint_panel" end
    end
  end)
end

return sign
