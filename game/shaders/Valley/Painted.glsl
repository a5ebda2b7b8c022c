// The passes of objects with vertex colours. Shaders that include them define placed(), which can animate the vertices.

include "LitProperties"

pass "UniversalForward"
{
    blend _SrcBlend _DstBlend
    zwrite _ZWrite
    cull _Cull
    variants _ADDITIONAL_LIGHTS

    code
    {
        #include "Surface.glsl"
    }

    varyings
    {
        vec3 shade;
        vec3 sun;
        ShadowPlace shadow;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(placed(vertexPosition));
            vec3 normal = normalize(directionToWorld(placed(vertexNormal)));
            vec4 paint = vertexLight();
            lightPoint(paint.rgb * _Color.rgb, normal, world, shade, sun);
            shade += paint.rgb * (1.0 - paint.a) * 5.5;
            shadow = shadowPlace(world + normal * 0.05);
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        #include "Sight.glsl"
        out vec4 color;

        void main()
        {
            if (hidesHero(gl_FragCoord)) discard;
            color = vec4(shade + sun * sunReaches(shadow), _MainColor.a);
        }
    }
}

pass "ShadowCaster"
{
    include "ShadowCaster"
}
