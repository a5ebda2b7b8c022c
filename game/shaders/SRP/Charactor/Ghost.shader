// Glowing copies of characters and weapons, brightest at the rim.
// Fades out in fog instead of taking on its colour.

queue 3090
tag RenderType Transparent

properties
{
    color _Color = 1 1 1 1
    float _LightIntensity = 1.4
    float _SrcBlend = 5
    float _DstBlend = 10
    float _Cull = 2
}

code
{
    #include "Air"
}

pass "UniversalForward"
{
    blend _SrcBlend _DstBlend
    zwrite off
    cull _Cull

    varyings
    {
        vec3 way;
        vec3 normal;
        vec4 tint;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(vertexPosition);
            way = eyePosition.xyz - world;
            normal = normalToWorld(vertexNormal);
            vec3 own = vertexLight().rgb;
            tint = vec4(mix(vec3(1.0), own, 0.35) * _Color.rgb * _LightIntensity, _Color.a * (1.0 - hazeAt(world).a));
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            float rim = 1.0 - abs(dot(normalize(way), normalize(normal)));
            color = vec4(tint.rgb * (0.55 + 1.6 * rim * rim), tint.a * (0.45 + 0.55 * rim));
        }
    }
}
