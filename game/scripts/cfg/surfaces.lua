-- Surfaces to walk on: the value of the footstep sound's parameter "Surface", and the effects of a step.

return {
  { surfaceMaterial = "grass", soundEffect = 0 },
  { surfaceMaterial = "sand", soundEffect = 0, footLeftEffect = "effect/dust.prefab", footRightEffect = "effect/dust.prefab" },
  { surfaceMaterial = "ocean", soundEffect = 3 },
  -- The bed of the brook and of the lake's edge, under shallow water.
  { surfaceMaterial = "slate", soundEffect = 3, footLeftEffect = "effect/splash.prefab", footRightEffect = "effect/splash.prefab" },
  { surfaceMaterial = "wood", soundEffect = 1 },
  { surfaceMaterial = "stone", soundEffect = 2 },

  -- The default outside of the surface map: the vaults.
  { surfaceMaterial = "null", soundEffect = 2 },
}
