// The x-ray variant of the faces: a pale rim shows through walls.

include "BehindWalls.glsl"
include "Face.shader"
include "InSight.glsl"
