// Figures that burn away, or come into being, along the pattern of a picture: its dark places go first.

include "LitProperties"

properties
{
    texture _DissolveTexture = grey
    float _DissolveLength = 0.08     // how wide the burning edge is
    float _DissolveCutout = 0
    color _DissolveColor = 1 0.5 0.2 1
}

code
{
    #include "Lighting"
    #include "Air"

    // Uneven enough by itself where no picture says how: cells of space, each with a time of its own.
    float burnsAt(vec3 place, vec2 at)
    {
        vec3 cell = floor(place * 14.0);
        float own = fract(sin(dot(cell, vec3(12.99, 78.23, 37.72))) * 43758.5);
        return clamp(0.5 * texture(_DissolveTexture, at).r + 0.5 * own, 0.0, 0.999);
    }
}

pass "UniversalForward"
{
    cull _Cull

    varyings
    {
        vec3 world;
        vec3 place;
        vec4 shadow;
        vec3 normal;
        vec2 uv;
        vec4 tint;
    }

    vertex
    {
        void main()
        {
            place = vertexPosition;
            world = toWorld(vertexPosition);
            normal = normalToWorld(vertexNormal);
            shadow = shadowPlace(world + normal * 0.03);
            uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
            tint = vertexLight() * _Color;
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            float left = burnsAt(place, uv) - _DissolveCutout;
            if (left < 0.0) discard;
            vec3 up = normalize(gl_FrontFacing ? normal : -normal);
            vec3 light = ambientLight(up) + _MainLightColor.rgb * max(dot(up, _MainLightPosition.xyz), 0.0) * sunReaches(shadow);
            float edge = 1.0 - clamp(left / max(_DissolveLength, 1e-3), 0.0, 1.0);
            edge *= clamp(_DissolveCutout * 20.0, 0.0, 1.0);
            color = vec4(withFog(texture(_MainTex, uv).rgb * tint.rgb * light + _DissolveColor.rgb * (edge * edge * 4.0), world), 1.0);
        }
    }
}

pass "ShadowCaster"
{
    include "ShadowCaster"
}
