// The transparent variant, for characters that are faded out.

include "NearestOnly.glsl"
include "SimplePBR.shader"
include "HalfThere.glsl"
