// The x-ray variant of the mist creatures: a pale rim shows through walls.

include "BehindWalls.glsl"
include "Mist.shader"
include "InSight.glsl"
