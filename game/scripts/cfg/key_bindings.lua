-- The key bindings: keys by action. Quick slots and texts show them as well.

return {
  walk = "LeftShift",
  jump = "Space",
  hand = "F",
  target = "Tab",
  speak = "Return",
  voice = "V",

  bag = "B",
  book = "K",
  mirror = "M",

  skills = { "Digit1", "Digit2", "Digit3", "Digit4", "Digit5", "Digit6" },
  things = { "Q", "E" },
}
