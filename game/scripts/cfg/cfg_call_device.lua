-- Machines with no more memory (in megabytes) or an older system than this are turned away at the start.

return {
  { memory = 3072, systemVersion = 6 },
}
