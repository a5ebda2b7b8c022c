// Physically based shading for characters and objects. A second texture contains metalness and roughness.
// MATT is for objects with vertex colours and no specular light: it leaves out all textures and reflections. Vertex alpha is then 1 minus
// the emission.
// Shaders that define OWN_LOOK before the include provide ownPaint() and ownGlow(), which return the colour and emission of a point.

tag FewPixels Always

include "LitProperties"

properties
{
    texture _NormalTex = normal
    texture _PBRTex = white          // red: metalness, green: roughness, blue: ambient occlusion
    float _Metallic = 0
    float _Roughness = 0.7
    float _Opacity = 1
    color _HighLightColor = 1 0.85 0.7 1
    float _Stencil = 0
    float _StencilComp = 8
    float _StencilReadMask = 255
}

pass "UniversalForward"
{
    blend _SrcBlend _DstBlend
    zwrite _ZWrite
    cull _Cull
    stencil reference _Stencil test _StencilComp read _StencilReadMask
    variants ALPHA_TEST_ON MATT _ADDITIONAL_LIGHTS
    switches HIGH_LIGHT_ON

    code
    {
        #include "FigureLight.glsl"

        #ifndef OWN_LOOK
        vec3 ownPaint(vec3 paint, vec3 place, vec2 at) { return paint; }
        vec3 ownGlow(vec3 place, vec3 world, vec2 at, float rim) { return vec3(0.0); }
        #endif
    }

    varyings
    {
        vec3 place;                  // in object space
        vec3 world;
        ShadowPlace shadow;
        vec3 normal;
        vec4 tangent;
        vec2 uv;
        vec4 tint;
        float glow;
        vec4 air;
        flat uint lamps;
    }

    vertex
    {
        void main()
        {
            place = vertexPosition;
            world = toWorld(vertexPosition);
            normal = normalToWorld(vertexNormal);
            tangent = vec4(directionToWorld(vertexTangent.xyz), vertexTangent.w);
            shadow = shadowPlace(world + normal * 0.03);
            uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
            tint = vertexLight() * _Color * _MainColor;
            glow = 5.5 * (1.0 - vertexColor.a);
            air = airBefore(world);
            lamps = 0xFFFFFFFFu;
    #ifdef _ADDITIONAL_LIGHTS
            lamps = objectLamps;
    #endif
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        #include "FigureSight.glsl"
        out vec4 color;

        // Specular highlight: wide and dull on rough surfaces.
        float gloss(vec3 up, vec3 toEye, vec3 toLight, float roughness)
        {
            vec3 between = normalize(toEye + toLight);
            float alpha = roughness * roughness, square = alpha * alpha;
            float near = max(dot(up, between), 0.0);
            float spread = near * near * (square - 1.0) + 1.0;
            float grazing = max(dot(toLight, between), 0.1);
            return square / (4.0 * spread * spread * grazing * grazing * (roughness + 0.5));
        }

        void main()
        {
            if (hidesHero(gl_FragCoord)) discard;
            vec3 up = normalize(gl_FrontFacing ? normal : -normal), toEye = normalize(eyePosition.xyz - world), toLight = towardsLight();
    #ifdef MATT
            vec4 surface = tint;
    #else
            vec4 surface = texture(_MainTex, uv) * tint;
            vec3 bump = texture(_NormalTex, uv).xyz * 2.0 - 1.0;
            vec3 along = normalize(tangent.xyz + vec3(1e-5) - up * dot(tangent.xyz, up));
            up = normalize(along * bump.x + cross(up, along) * (bump.y * tangent.w) + up * bump.z);
    #endif
    #ifdef ALPHA_TEST_ON
            if (surface.a < _Cutoff) discard;
    #endif
            vec3 plain = ownPaint(surface.rgb, place, uv);
            vec3 sun = _MainLightColor.rgb * (max(dot(up, toLight), 0.0) * sunReaches(shadow));
            // A rim light sets characters off from the background.
            float rim = 1.0 - max(dot(up, toEye), 0.0), edge = rim * rim * rim * 0.25;
    #ifdef MATT
            vec3 light = plain * (lightAround(up) + sun + glow) + _AmbientSky.rgb * (edge * 0.5 * _GlobalReflectionScale);
    #else
            vec3 look = texture(_PBRTex, uv).rgb;
            float metal = look.r * _Metallic, roughness = clamp(look.g * _Roughness, 0.08, 1.0);
            float open = max(look.b - _GlobalAOIntensity * (1.0 - look.b), 0.0);
            vec3 mirror = mix(vec3(0.04), plain, metal);
            plain *= 1.0 - metal;
            vec3 light = plain * lightAround(up) * open + sun * (plain + mirror * (gloss(up, toEye, toLight, roughness) * _GlobalSpecularScale));
            vec3 back = reflect(-toEye, up);
            vec3 sky = mix(ambientLight(back), skyAt(max(back.y, 0.0)), 1.0 - roughness) * _GlobalReflectionScale;
            light += sky * (mirror + edge * (1.0 - roughness * 0.6)) * open;
    #endif
    #ifdef _ADDITIONAL_LIGHTS
            light += plain * lampsLight(lamps, world, up);
    #endif
            if (HIGH_LIGHT_ON) light += _HighLightColor.rgb * (0.15 + rim * rim * rim);
            light += _EmissionColor.rgb + ownGlow(place, world, uv, rim);
            color = vec4(forTarget(light * air.a + air.rgb), surface.a * _Opacity);
        }
    }
}

pass "ShadowCaster"
{
    include "ShadowCaster"
}
