-- What one walks on: how steps sound there, by the numbers of the sound's parameter "Surface", and what they raise.

return {
  { surfaceMaterial = "grass", soundEffect = 0 },
  { surfaceMaterial = "sand", soundEffect = 0, footLeftEffect = "effect/dust.prefab", footRightEffect = "effect/dust.prefab" },
  { surfaceMaterial = "ocean", soundEffect = 3 },
  { surfaceMaterial = "wood", soundEffect = 1 },
  { surfaceMaterial = "stone", soundEffect = 2 },

  -- Where no picture tells: below the ground.
  { surfaceMaterial = "null", soundEffect = 2 },
}
