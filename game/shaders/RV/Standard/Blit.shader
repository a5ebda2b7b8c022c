// Copies a texture, optionally with a conversion between linear light and sRGB.

include "FullScreen"

code
{
    #include "Encoding"
}

pass "Copy"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = texture(_BlitTex, uv);
        }
    }
}

pass "Finish"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(encode(filmic(texelFetch(_BlitTex, ivec2(gl_FragCoord.xy), 0).rgb)) + dither(gl_FragCoord.xy), 1.0);
        }
    }
}

pass "Decode"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            vec4 shown = texture(_BlitTex, uv);
            color = vec4(decode(shown.rgb), shown.a);
        }
    }
}
