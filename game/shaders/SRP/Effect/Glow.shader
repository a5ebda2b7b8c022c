// Glowing combat effects, with images from one sprite sheet, whose red channel marks the bright core.
// Fades out in fog instead of taking on its colour.
// NOISE dissolves the effect, optionally with a mask; CLIPPED clips it to the edges of a panel.

queue 3100
tag RenderType Transparent

properties
{
    texture _MainTex = white
    instanced vector _MainTex_ST = 1 1 0 0
    instanced color _TintColor = 1 1 1 1
    instanced color _AddTexColor = 1 0.824 0.478 1     // colour of the core, which depends on the caster
    instanced vector _BillboardData = 1 1 1 0          // for billboards: size, and rotation in radians
    texture _NoiseTex = white                          // dissolves dark areas first
    instanced vector _NoiseTex_ST = 1 1 0 0
    texture _MaskTex = white
    instanced vector _MaskTex_ST = 1 1 0 0
    instanced float _DissolveInt = 0                   // progress of the dissolving
    float _MinX = 0                                    // clip rectangle, in world space
    float _MinY = 0
    float _MaxX = 0
    float _MaxY = 0
    float _Facing = 0                                  // 1 for a billboard
    float _Brightness = 2
    float _Cover = 0.35                                // opacity, so that the effect is also visible in front of a bright background
}

code
{
    #include "Air"
}

pass "UniversalForward"
{
    blend One OneMinusSourceAlpha
    zwrite off
    cull off
    variants NOISE CLIPPED

    varyings
    {
        vec2 uv;
        vec4 tint;
        vec3 heart;
        vec4 grain;                  // texture coordinates of the noise and the mask
        vec3 spot;                   // position in the world (xy), progress of the dissolving
    }

    vertex
    {
        vec3 place()
        {
            if (_Facing < 0.5) return toWorld(vertexPosition);
            float cosine = cos(_BillboardData.w), sine = sin(_BillboardData.w);
            vec2 corner = mat2(cosine, sine, -sine, cosine) * (vertexPosition.xy * _BillboardData.xy);
            vec3 right = vec3(viewMatrix[0].x, viewMatrix[1].x, viewMatrix[2].x);
            vec3 up = vec3(viewMatrix[0].y, viewMatrix[1].y, viewMatrix[2].y);
            return toWorld(vec3(0.0)) + right * corner.x + up * corner.y;
        }

        void main()
        {
            vec3 world = place();
            float seen = (1.0 - hazeAt(world).a) * _Brightness;
            vec4 light = vertexLight() * _TintColor;
            uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
            tint = vec4(light.rgb * seen, light.a);
            heart = _AddTexColor.rgb * (seen * 1.6);
        #ifdef NOISE
            grain = vec4(vertexUv * _NoiseTex_ST.xy + _NoiseTex_ST.zw, vertexUv * _MaskTex_ST.xy + _MaskTex_ST.zw);
        #endif
        #if defined(NOISE) || defined(CLIPPED)
            spot = vec3(world.xy, _DissolveInt);
        #endif
            gl_Position = toClip(world);
            if (_Facing < 0.5) return;

            // Moves the depth of a billboard towards the camera by half its size, so that the hit entity doesn't hide it.
            vec4 nearer = toClip(world + normalize(eyePosition.xyz - world) * (0.5 * _BillboardData.x));
            if (nearer.w > 0.1) gl_Position.z = nearer.z / nearer.w * gl_Position.w;
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec4 texel = texture(_MainTex, uv);
            float there = texel.a * tint.a;
        #ifdef NOISE
            float last = 0.1 + 0.8 * texture(_NoiseTex, grain.xy).r;
            there *= texture(_MaskTex, grain.zw).a * smoothstep(spot.z - 0.1, spot.z + 0.1, last);
        #endif
        #ifdef CLIPPED
            there *= float(all(greaterThanEqual(spot.xy, vec2(_MinX, _MinY))) && all(lessThanEqual(spot.xy, vec2(_MaxX, _MaxY))));
        #endif
            color = vec4(mix(tint.rgb, heart, texel.r) * there, there * _Cover);
        }
    }
}
