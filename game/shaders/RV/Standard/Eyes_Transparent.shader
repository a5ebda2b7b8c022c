// The same eyes, while one can see through them.

include "NearestOnly.glsl"
include "Eyes.shader"
include "HalfThere.glsl"
