// The same faces where a wall hides them: a pale rim shows through it.

include "BehindWalls.glsl"
include "Face.shader"
include "InSight.glsl"
