-- The named places, by scene: their centre (x, z) and radius in metres. Where places overlap, the first one counts.
-- A scene with a single place needs only its name.

return {
  world = {
    { title = "The Mill", at = { 170, 112 }, reach = 9 },
    { title = "Heron Shore", at = { 124, 128 }, reach = 11 },
    { title = "Lantern Green", at = { 152, 124 }, reach = 24 },
    { title = "The Wheat", at = { 172, 167 }, reach = 16 },
    { title = "The Old Watch", at = { 96, 206 }, reach = 22 },
    { title = "The Lookout", at = { 148, 30 }, reach = 18 },
    { title = "Western Woods", at = { 40, 128 }, reach = 34 },
    { title = "Eastern Woods", at = { 222, 122 }, reach = 26 },
  },
  vaults = { { title = "The Vaults" } },
}
