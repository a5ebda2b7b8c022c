// The same figures, while one can see through them.

include "NearestOnly.glsl"
include "SimplePBR.shader"
include "HalfThere.glsl"
