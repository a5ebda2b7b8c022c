// Characters under a spell: tinted in a single colour, with their brightness preserved, and a rim light.

code
{
    #define OWN_LOOK

    vec3 ownPaint(vec3 paint, vec3 place, vec2 at)
    {
        return _Color.rgb * (0.25 + dot(paint / max(_Color.rgb, vec3(0.05)), vec3(0.3, 0.6, 0.1)));
    }

    vec3 ownGlow(vec3 place, vec3 world, vec2 at, float rim)
    {
        return _Color.rgb * (rim * rim * 0.8);
    }
}

include "SimplePBR.glsl"
