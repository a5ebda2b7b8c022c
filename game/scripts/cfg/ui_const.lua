-- The layers of the interface, from back to front, with name, id and sorting order; and the panels that are open during play, by the
-- names that the client knows.

return {
  UI_LAYERS = {
    { "World", 1, 100 },
    { "Common", 2, 200 },
    { "Loading", 3, 900 },
  },

  UI_OPEN_FIXED = 4,

  UI_ID_HUD_HORIZ = "hud_panel",
  UI_ID_HUD_ROLE_INFO = "hero_panel",
  UI_ID_HORIZ_TARGET_INFO = "target_panel",
  UI_ID_HORIZ_CHAT = "chat_panel",
  UI_ID_HORIZ_SKILL = "skills_panel",
  UI_ID_HORIZ_MENU = "corner_panel",
  UI_ID_NOTICE = "notice_panel",
  UI_ID_HUD_MAP = "place_panel",
}
