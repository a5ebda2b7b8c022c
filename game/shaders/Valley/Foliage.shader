// Trees and grass: with wind animation, translucency, and a slight variation of the colour.
// Vertex alpha is the stiffness: 1 for wood, less for leaves.

include "LitProperties"

properties
{
    float _Hues = 0.12               // how much the colour varies between plants
}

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
        vec3 light;
    }

    vertex
    {
        #include "Wind.glsl"

        // Whether a leaf is between the camera and the hero, or directly at the camera, where it would hide everything else.
        bool isInTheWay(vec3 world)
        {
    #ifndef OPENS_VIEW
            return false;
    #endif
            vec3 way = _MainPlayerPosition.xyz + vec3(0.0, 1.1, 0.0) - eyePosition.xyz, at = world - eyePosition.xyz;
            float share = clamp(dot(at, way) / dot(way, way), 0.0, 1.0);
            vec3 aside = at - way * share;
            return dot(aside, aside) < 1.7 && share < 0.95 && dot(way, way) < 200.0;
        }

        void main()
        {
            vec3 world = toWorld(vertexPosition);
            world += push(world, vertexPosition.y, 1.0 - vertexColor.a);
            vec3 normal = normalize(directionToWorld(vertexNormal));
            vec4 paint = vertexLight();
            float loose = 1.0 - paint.a;

            // The hue depends on the position of the plant.
            vec2 root = vec2(objectMatrix[0].w, objectMatrix[2].w);
            float hue = fract(dot(root, vec2(0.137, 0.291))) - 0.5;
            paint.rgb *= 1.0 + hue * _Hues * vec3(2.0, 0.6, -1.2) * step(0.01, loose);

            vec3 shade, sun;
            lightPoint(paint.rgb * _Color.rgb, normal, world, shade, sun);
            // Translucency: leaves shine when the light is behind them.
            float through = loose * 0.55 * max(0.0, 0.45 - dot(normal, _MainLightPosition.xyz));
            sun += through * paint.rgb * _Color.rgb * _MainLightColor.rgb * vec3(1.0, 0.95, 0.45);
            light = shade + sun * sunReaches(shadowPlace(world + normal * 0.05));
            gl_Position = toClip(world);
            // Moves the vertex in front of the near plane, where it is clipped.
            if (loose > 0.01 && isInTheWay(world)) gl_Position.z = -2.0 * gl_Position.w;
        }
    }

    fragment
    {
        #include "Sight.glsl"
        out vec4 color;

        void main()
        {
            if (hidesHero(gl_FragCoord)) discard;
            color = vec4(light, _MainColor.a);
        }
    }
}

pass "ShadowCaster"
{
    include "ShadowCaster"
}
