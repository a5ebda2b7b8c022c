// Temporal anti-aliasing: blends with the previous frame, clamped to the range of the neighbouring pixels in the new one.

include "FullScreen"

properties
{
    matrix _CombinedVP               // transforms a position in this frame to the previous one
    texture _PrevTexture = black
}

code
{
    #include "Places"
}

pass "Blit"
{
    variants USE_DEPTH

    fragment
    {
        out vec4 color;

        void main()
        {
            vec2 pixel = 1.0 / vec2(textureSize(_BlitTex, 0));
            vec4 here = texture(_BlitTex, uv);
            vec4 least = here, most = here;
            for (int i = 0; i < 4; i++)
            {
                vec4 beside = texture(_BlitTex, uv + pixel * (i < 2 ? vec2(i * 2 - 1, 0) : vec2(0, i * 2 - 5)));
                least = min(least, beside);
                most = max(most, beside);
            }

            vec2 before = uv;
    #ifdef USE_DEPTH
            vec4 seen = _CombinedVP * vec4(vec3(uv, depthAt(uv)) * 2.0 - 1.0, 1.0);
            before = seen.xy / seen.w * 0.5 + 0.5;
    #endif
            color = mix(clamp(texture(_PrevTexture, before), least, most), here, 0.12);
        }
    }
}
