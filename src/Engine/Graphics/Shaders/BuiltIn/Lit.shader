// The default shader for lit surfaces, with diffuse lighting.

include "LitProperties"

code
{
    #include "Lighting"
    #include "Air"
}

pass "UniversalForward"
{
    blend _SrcBlend _DstBlend
    zwrite _ZWrite
    cull _Cull
    variants ALPHA_TEST_ON _ADDITIONAL_LIGHTS LIGHTMAP_ON

    varyings
    {
        vec3 world;
        ShadowPlace shadow;
        vec3 normal;
        vec2 uv;
        vec4 tint;
        flat uint lamps;
        vec3 lightMapPlace;
    }

    vertex
    {
        void main()
        {
            world = toWorld(vertexPosition);
            normal = normalToWorld(vertexNormal);
            shadow = shadowPlace(world + normal * 0.04);
            uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
            tint = vertexLight() * _Color;
            lamps = 0xFFFFFFFFu;
            lightMapPlace = vec3(0.0);
    #ifdef LIGHTMAP_ON
            lightMapPlace = vec3(vertexUv1 * lightMapPlacement.xy + lightMapPlacement.zw, objectNumbers.z != 0u ? 1.0 : 0.0);
    #endif
    #ifdef _ADDITIONAL_LIGHTS
            lamps = objectLamps;
    #endif
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec4 surface = texture(_MainTex, uv) * tint;
    #ifdef ALPHA_TEST_ON
            if (surface.a < _Cutoff) discard;
    #endif
            vec3 up = normalize(gl_FrontFacing ? normal : -normal);
            vec3 toSun = _MainLightPosition.xyz;
            float facing = dot(up, toSun);
            float sun = clamp(facing, 0.0, 1.0) * sunReaches(shadow);

            vec3 light = ambientLight(up);
    #ifdef LIGHTMAP_ON
            // Baked light replaces the ambient light.
            light = mix(light, texture(_LightMap, lightMapPlace.xy).rgb, lightMapPlace.z);
    #endif
            light += _MainLightColor.rgb * sun;
    #ifdef _ADDITIONAL_LIGHTS
            light += lampsLight(lamps, world, up);
    #endif
            color = vec4(withFog(surface.rgb * light + _EmissionColor.rgb, world), surface.a);
        }
    }
}

pass "ShadowCaster"
{
    include "ShadowCaster"
}
