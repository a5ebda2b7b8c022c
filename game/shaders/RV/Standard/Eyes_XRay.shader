// The x-ray variant of the eyes: a pale rim shows through walls.

include "BehindWalls.glsl"
include "Eyes.shader"
include "InSight.glsl"
