-- Helpers for the elements of a panel, by their paths in the prefab. A missing one is an error that names it; to ask whether there is one, use
-- Transform:Find.

local objects = require "core.objects"

local parts = {
  --- Returns the transform of an element.
  find = objects.child,
}

function parts.get(view, path, kind)
  return parts.find(view, path):GetComponent(kind)
end

function parts.write(view, path, text)
  parts.get(view, path, Label).Text = text
end

function parts.show(view, path, isShown)
  parts.find(view, path).GameObject:SetActive(isShown)
end

--- Shows a text in the panel's element "Notice"; nil hides the element.
function parts.showNotice(view, text)
  parts.show(view, "Notice", text ~= nil)
  if text then parts.write(view, "Notice/Text", text) end
end

function parts.onClick(view, path, action)
  parts.get(view, path, UIButton).actionClick = action
end

--- Converts a text such as "#ECA854" into a colour.
function parts.color(text)
  local r, g, b = text:match "^#(%x%x)(%x%x)(%x%x)$"
  return Color(tonumber(r, 16) / 255, tonumber(g, 16) / 255, tonumber(b, 16) / 255)
end

--- Adds a copy of an element as the last child of a parent. The copy is active even if the original isn't.
--- @param parent by default, the parent of the original
function parts.copy(part, parent)
  local template = part.GameObject
  local isShown = template.ActiveSelf
  local copy = KX.AppFacade.uiManager:InsObj(template).Transform
  -- InsObj has activated the original.
  template:SetActive(isShown)
  copy:SetParent(parent or part.Parent, false)
  return copy
end

return parts
