// Transparent particles, lit per vertex and affected by fog.

queue 3000
tag RenderType Transparent

properties
{
    color _Color = 1 1 1 1
    texture _MainTex = white
    float _Glow = 0                  // emission: 0 is lit by the scene, 1 is unlit
    float _SrcBlend = 5
    float _DstBlend = 10
}

code
{
    #include "Lighting"
    #include "Air"
}

pass "UniversalForward"
{
    blend _SrcBlend _DstBlend One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec2 uv;
        vec4 tint;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(vertexPosition);
            vec3 light = ambientLight(vec3(0.0, 1.0, 0.0)) + _MainLightColor.rgb * 0.6 * sunReaches(shadowPlace(world));
            uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
            tint = vertexLight() * _Color;
            tint.rgb = withFog(tint.rgb * mix(light, vec3(1.0), _Glow), world);
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = texture(_MainTex, uv) * tint;
        }
    }
}
