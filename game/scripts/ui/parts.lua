-- The parts of a panel, by the paths that its template gives them.

local parts = {}

function parts.find(view, path)
  return view.Transform:Find(path) or error(view.Name .. " has no " .. path, 3)
end

function parts.get(view, path, kind)
  return parts.find(view, path):GetComponent(kind)
end

function parts.write(view, path, text)
  parts.get(view, path, Label).Text = text
end

function parts.show(view, path, isShown)
  parts.find(view, path).GameObject:SetActive(isShown)
end

--- Shows a line of news in a panel's notice; without a text it goes away.
function parts.say(view, text)
  parts.show(view, "Notice", text ~= nil)
  if text then parts.write(view, "Notice/Text", text) end
end

function parts.onClick(view, path, action)
  parts.get(view, path, UIButton).actionClick = action
end

--- The colour that a text such as "#ECA854" names.
function parts.color(text)
  local r, g, b = text:match "^#(%x%x)(%x%x)(%x%x)$"
  return Color(tonumber(r, 16) / 255, tonumber(g, 16) / 255, tonumber(b, 16) / 255)
end

--- Puts a copy of a part beside it, or below another parent, as the last one. It is seen, also when the part itself is hidden.
function parts.copy(part, parent)
  local template = part.GameObject
  local isShown = template.ActiveSelf
  local copy = KX.AppFacade.uiManager:InsObj(template).Transform
  -- That has woken it.
  template:SetActive(isShown)
  copy:SetParent(parent or part.Parent, false)
  return copy
end

return parts
