-- The layers of the screen, the later ones over the earlier: name, number, place in the order.

return {
  UI_LAYERS = {
    { "World", 1, 100 },
    { "Common", 2, 200 },
    { "Loading", 3, 900 },
  },
}
