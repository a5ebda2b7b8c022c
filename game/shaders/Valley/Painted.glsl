// The passes of painted things. Whoever includes them says with placed() how the mesh moves in itself.

include "LitProperties"

code
{
    #include "Surface.glsl"
}

pass "UniversalForward"
{
    cull _Cull
    variants _ADDITIONAL_LIGHTS

    varyings
    {
        vec3 shade;
        vec3 sun;
        vec4 shadow;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(placed(vertexPosition));
            vec3 normal = normalize(directionToWorld(placed(vertexNormal)));
            vec4 paint = vertexLight();
            lightPoint(paint.rgb * _Color.rgb, normal, world, shade, sun);
            shade += paint.rgb * (1.0 - paint.a) * 3.0;
            shadow = shadowPlace(world + normal * 0.05);
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(shade + sun * sunReaches(shadow), 1.0);
        }
    }
}

pass "ShadowCaster"
{
    include "ShadowCaster"
}
