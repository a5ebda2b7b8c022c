-- Areas of the valley with their own lighting. The values multiply those of the hour, except for sky and mountains; nested areas precede
-- the outer ones.

return {
  -- The entrance of the vaults.
  { center = { 93, 0, 203.5 }, radius = 3.2, light = { sunIntensity = 0.5, ambientSky = { 0.6, 0.68, 0.8 }, fogEnd = 0.3 } },
  -- The ruin.
  { center = { 96, 0, 208 }, radius = 14, light = { sunIntensity = 0.85, ambientSky = { 0.9, 0.88, 1 }, fogEnd = 0.5 } },
  -- Beneath the oak.
  { center = { 150.5, 0, 141 }, radius = 6.5, light = { sunColor = { 0.96, 0.97, 0.74 }, sunIntensity = 0.85, ambientSky = { 1.05, 1.1, 0.8 } } },
}
