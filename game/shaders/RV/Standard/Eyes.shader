// Eyes of player characters. The colour that the player chooses is that of the iris.

code
{
    #define OWN_LOOK

    vec3 ownPaint(vec3 paint, vec3 place, vec2 at) { return at.x > 0.5 ? paint : paint / max(_Color.rgb, vec3(0.001)); }
    vec3 ownGlow(vec3 place, vec3 world, vec2 at, float rim) { return vec3(0.0); }
}

include "SimplePBR.glsl"
