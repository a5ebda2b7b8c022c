// The final pass: tone mapping, conversion to sRGB, and dithering.

include "FullScreen"

pass "Finish"
{
    code
    {
        #include "Encoding"
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec3 light = texture(_BlitTex, uv).rgb;
            color = vec4(encode(filmic(light)) + dither(gl_FragCoord.xy), 1.0);
        }
    }
}
