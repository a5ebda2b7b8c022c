// The same faces, while one can see through them.

include "NearestOnly.glsl"
include "Face.shader"
include "HalfThere.glsl"
