// Figures under a spell: their own picture in one colour, brighter at the rim.

include "LitProperties"

code
{
    #include "Lighting"
    #include "Air"
}

pass "UniversalForward"
{
    cull _Cull

    varyings
    {
        vec3 world;
        vec3 normal;
        vec2 uv;
    }

    vertex
    {
        void main()
        {
            world = toWorld(vertexPosition);
            normal = normalToWorld(vertexNormal);
            uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec3 up = normalize(gl_FrontFacing ? normal : -normal);
            float rim = 1.0 - max(dot(up, normalize(eyePosition.xyz - world)), 0.0);
            vec3 light = ambientLight(up) + _MainLightColor.rgb * max(dot(up, _MainLightPosition.xyz), 0.0);
            float grey = dot(texture(_MainTex, uv).rgb, vec3(0.3, 0.6, 0.1));
            color = vec4(withFog(_Color.rgb * (grey * light + rim * rim * 0.8), world), 1.0);
        }
    }
}

pass "ShadowCaster"
{
    include "ShadowCaster"
}
