// The transparent variant of the eyes, for characters that are faded out.

include "NearestOnly.glsl"
include "Eyes.shader"
include "HalfThere.glsl"
