// The same eyes where a wall hides them: a pale rim shows through it.

include "BehindWalls.glsl"
include "Eyes.shader"
include "InSight.glsl"
