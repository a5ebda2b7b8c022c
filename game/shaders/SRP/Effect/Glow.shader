// All that glows in fights. One sheet holds its pictures, whose red says where the light has its heart.
// It fades out in fog, and never takes on the fog's colour.
// NOISE lets it burn away raggedly, under a mask if there is one; CLIPPED cuts it off at the edges of a panel.

queue 3100
tag RenderType Transparent

properties
{
    texture _MainTex = white
    instanced vector _MainTex_ST = 1 1 0 0
    instanced color _TintColor = 1 1 1 1
    instanced color _AddTexColor = 1 0.824 0.478 1     // the heart's colour: whose it is
    instanced vector _BillboardData = 1 1 1 0          // size, and roll in radians, of what turns to the eye
    texture _NoiseTex = white                          // its red says what goes last
    instanced vector _NoiseTex_ST = 1 1 0 0
    texture _MaskTex = white
    instanced vector _MaskTex_ST = 1 1 0 0
    instanced float _DissolveInt = 0                   // the share that is gone
    float _MinX = 0                                    // the panel, in the world
    float _MinY = 0
    float _MaxX = 0
    float _MaxY = 0
    float _Facing = 0                                  // 1 turns to the eye
    float _Brightness = 2
    float _Cover = 0.35                                // how much of what lies behind it hides, so that it also shows by day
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
        vec4 grain;                  // where the noise is read, and the mask
        vec3 spot;                   // the place in the world, and the share that is gone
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

            // It counts as half its size nearer than it is: a body that it breaks out of doesn't hide it.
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
