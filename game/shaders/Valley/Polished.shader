// Polished floors with planar reflections, which a PlanarReflection renders, or on a panel a UIInverted.

include "LitProperties"

properties
{
    float _Polish = 0.5          // reflectivity when seen from directly above
    float _Panel = 0             // 1 on a panel, whose reflection texture is upside down
}

pass "UniversalForward"
{
    variants _ADDITIONAL_LIGHTS

    code
    {
        #include "Lighting"
        #include "Air"
        #include "Encoding"

        global sampler2D _ReflectTexture = black;
        global sampler2D _UIReflectTexture = black;

        vec3 mirrored(vec2 place)
        {
            return _Panel > 0.5 ? texture(_UIReflectTexture, vec2(place.x, 1.0 - place.y)).rgb : texture(_ReflectTexture, place).rgb;
        }
    }

    varyings
    {
        vec3 world;
        vec3 normal;
        vec3 paint;
        vec4 clip;
        ShadowPlace shadow;
        flat uint lamps;
    }

    vertex
    {
        void main()
        {
            world = toWorld(vertexPosition);
            normal = normalToWorld(vertexNormal);
            paint = vertexLight().rgb * _Color.rgb;
            shadow = shadowPlace(world + normal * 0.03);
            lamps = 0xFFFFFFFFu;
    #ifdef _ADDITIONAL_LIGHTS
            lamps = objectLamps;
    #endif
            clip = toClip(world);
            gl_Position = clip;
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec3 up = normalize(normal), toEye = normalize(eyePosition.xyz - world);
            vec3 light = ambientLight(up) + _MainLightColor.rgb * (max(dot(up, _MainLightPosition.xyz), 0.0) * sunReaches(shadow));
    #ifdef _ADDITIONAL_LIGHTS
            light += lampsLight(lamps, world, up);
    #endif
            // Slightly blurs the reflection.
            vec2 place = clip.xy / clip.w * 0.5 + 0.5 + up.xz * 0.4;
            vec3 seen = mirrored(place) * 0.4;
            for (int i = 0; i < 4; i++) seen += mirrored(place + vec2((i & 1) * 2 - 1, (i & 2) - 1) * 0.0025) * 0.15;
            float grazing = 1.0 - max(dot(up, toEye), 0.0);
            color = vec4(forTarget(withFog(paint * light + seen * mix(_Polish, 1.0, grazing * grazing * grazing), world)), 1.0);
        }
    }
}
