// The transparent variant of the faces, for characters that are faded out.

include "NearestOnly.glsl"
include "Face.shader"
include "HalfThere.glsl"
