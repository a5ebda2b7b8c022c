// Creatures of mist, with a cold rim light.

properties
{
    color _RimColor = 0.42 0.5 0.95 1
}

code
{
    #define OWN_LOOK

    vec3 ownPaint(vec3 paint, vec3 place, vec2 at)
    {
        return paint;
    }

    vec3 ownGlow(vec3 place, vec3 world, vec2 at, float rim)
    {
        return _RimColor.rgb * (rim * rim * rim * 0.6);
    }
}

include "SimplePBR.glsl"
