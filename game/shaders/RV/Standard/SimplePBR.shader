// Figures and things with pictures on them.

include "SimplePBR.glsl"
