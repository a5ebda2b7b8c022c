-- The layers of the screen, the later ones over the earlier: name, number, place in the order. And the panels that lie over the world
-- while one plays, by the names that the client knows.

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
