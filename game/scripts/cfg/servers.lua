-- The servers to choose from.

return {
  { name = "Velmora", address = "127.0.0.1", port = 7350 },
}
