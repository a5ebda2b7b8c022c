// Turns light into a picture: a gentle curve for what is bright, then the encoding that displays expect.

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
