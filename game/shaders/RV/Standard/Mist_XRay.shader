// The same creatures where a wall hides them: a pale rim shows through it.

include "BehindWalls.glsl"
include "Mist.shader"
include "InSight.glsl"
