// The default shader of characters and objects with textures.

include "SimplePBR.glsl"
