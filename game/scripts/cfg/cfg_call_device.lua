-- Minimum requirements: devices with no more memory (in megabytes) or an older system version are rejected at the start.

return {
  { memory = 3072, systemVersion = 6 },
}
