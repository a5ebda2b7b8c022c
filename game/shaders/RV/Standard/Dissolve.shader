// Dissolve effect: characters burn away, or appear, along the pattern of a texture. Its dark areas disappear first.

properties
{
    texture _DissolveTexture = grey
    float _DissolveLength = 0.15     // width of the burning edge
    float _DissolveCutout = 0        // progress: 0 for the whole character, 1 when it is gone
    color _DissolveColor = 1 0.5 0.2 1
}

code
{
    #define OWN_LOOK
    #define OWN_HOLES

    float chance(vec3 cell)
    {
        return fract(sin(dot(cell, vec3(12.99, 78.23, 37.72))) * 43758.5);
    }

    // Returns the progress, 0 to 1, at which a point burns. Without a texture it is noise: soft patches.
    float burnsAt(vec3 place, vec2 at)
    {
        const float plain = 0.214;       // red value of the grey default texture
        vec3 cell = floor(place * 9.0), share = smoothstep(0.0, 1.0, fract(place * 9.0));
        vec2 along = vec2(0.0, 1.0);
        vec4 edges = mix(vec4(chance(cell), chance(cell + along.xyx), chance(cell + along.xxy), chance(cell + along.xyy)),
            vec4(chance(cell + along.yxx), chance(cell + along.yyx), chance(cell + along.yxy), chance(cell + 1.0)), share.x);
        vec2 sides = mix(edges.xz, edges.yw, share.y);
        float own = smoothstep(0.15, 0.85, mix(sides.x, sides.y, share.z));
        return clamp(own + texture(_DissolveTexture, at).r - plain, 0.0, 0.999);
    }

    bool isHole(vec3 place, vec2 at)
    {
        return burnsAt(place, at) < _DissolveCutout;
    }

    vec3 ownPaint(vec3 paint, vec3 place, vec2 at)
    {
    #ifdef FRAGMENT
        if (isHole(place, at)) discard;
    #endif
        return paint;
    }

    vec3 ownGlow(vec3 place, vec3 world, vec2 at, float rim)
    {
        float edge = 1.0 - clamp((burnsAt(place, at) - _DissolveCutout) / max(_DissolveLength, 1e-3), 0.0, 1.0);
        return _DissolveColor.rgb * (edge * 3.0 * clamp(_DissolveCutout * 20.0, 0.0, 1.0));
    }
}

include "SimplePBR.glsl"
