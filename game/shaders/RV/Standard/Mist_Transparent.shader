// The transparent variant of the mist creatures.

include "NearestOnly.glsl"
include "Mist.shader"
include "HalfThere.glsl"
