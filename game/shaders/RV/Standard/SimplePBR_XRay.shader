// The same figures where a wall hides them: a pale rim shows through it.

include "BehindWalls.glsl"
include "SimplePBR.shader"
include "InSight.glsl"
