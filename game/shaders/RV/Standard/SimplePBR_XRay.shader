// The x-ray variant: a pale rim of the character shows through walls.

include "BehindWalls.glsl"
include "SimplePBR.shader"
include "InSight.glsl"
