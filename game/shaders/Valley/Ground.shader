// The terrain: grass with painted strokes, and bare earth with a ragged edge on paths and at water.
// Vertices contain the colour of the grass and, as tangent, that of the earth with the distance from there to the grass.

include "LitProperties"

properties
{
    texture _Turf = grey             // red: strokes of grass, green: grains of earth, blue: how far grass grows over its edge
    float _TurfSize = 6              // metres that the texture covers
}

pass "UniversalForward"
{
    variants _ADDITIONAL_LIGHTS

    code
    {
        #include "Surface.glsl"
    }

    varyings
    {
        vec3 grass;
        vec4 earth;
        vec4 shade;                  // ambient and additional light; alpha: factor of the sunlight
        vec3 air;
        ShadowPlace shadow;
        vec3 world;
        flat vec4 lamp;              // position of a light, 1 / range²
        flat vec4 glow;              // its colour
        flat vec4 lamp2;             // the same for a second light
        flat vec4 glow2;
    }

    vertex
    {
        // Vertices are too far apart for the light pools below lanterns, so up to two point lights are computed per pixel, all others here.
        void takeLamps(uint near, vec3 world, vec3 normal)
        {
            int left = 2;
            for (; near != 0xFFFFFFFFu; near = (near >> 8) | 0xFF000000u)
            {
                uint number = near & 0xFFu;
                vec4 place = _AdditionalLightsPosition[number], fade = _AdditionalLightsAttenuation[number];
                if (left == 0 || place.w == 0.0 || fade.z != 0.0)
                {
                    shade.rgb += lampLight(number, world, normal);
                    continue;
                }

                lamp2 = lamp;
                glow2 = glow;
                lamp = vec4(place.xyz, fade.x);
                glow = _AdditionalLightsColor[number];
                left--;
            }
        }

        void main()
        {
            world = toWorld(vertexPosition);
            vec3 normal = normalToWorld(vertexNormal);
            grass = vertexLight().rgb * _Color.rgb;
            earth = vec4(vertexTangent.rgb * _Color.rgb, vertexTangent.w);
            vec4 haze = hazeAt(world);
            air = haze.rgb * (haze.a * lightLeft());
            shade = vec4(lightAround(normal), max(dot(normal, _MainLightPosition.xyz), 0.0)) * ((1.0 - haze.a) * lightLeft());
            shadow = shadowPlace(world + normal * 0.05);
            lamp = glow = lamp2 = glow2 = vec4(0.0);
    #ifdef _ADDITIONAL_LIGHTS
            takeLamps(objectLamps, world, normal);
            glow *= 1.0 - haze.a;
            glow2 *= 1.0 - haze.a;
    #endif
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        vec3 pool(vec4 place, vec4 light)
        {
            vec3 way = place.xyz - world;
            float square = dot(way, way), reach = square * place.w;
            reach = clamp(1.0 - reach * reach, 0.0, 1.0);
            return light.rgb * (reach * reach * max(way.y, 0.0) * inversesqrt(square + 1e-4) / (1.0 + square * 0.25));
        }

        void main()
        {
            vec3 turf = texture(_Turf, world.xz / _TurfSize).rgb;
            float grown = clamp((earth.w + turf.b - 0.5) * 5.0 + 0.5, 0.0, 1.0);
            vec3 paint = mix(earth.rgb * (0.72 + 0.56 * turf.g), grass * (0.42 + turf.r), grown);
            vec3 light = shade.rgb + _MainLightColor.rgb * (shade.a * sunReaches(shadow));
    #ifdef _ADDITIONAL_LIGHTS
            light += pool(lamp, glow) + pool(lamp2, glow2);
    #endif
            color = vec4(paint * light + air, 1.0);
        }
    }
}

pass "ShadowCaster"
{
    include "ShadowCaster"
}
