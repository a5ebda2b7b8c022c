// The same creatures, while one can see through them.

include "NearestOnly.glsl"
include "Mist.shader"
include "HalfThere.glsl"
