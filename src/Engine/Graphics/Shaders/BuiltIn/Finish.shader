// Turns light into a picture: a gentle curve for what is bright, then the encoding that displays expect.

cull off
ztest always
zwrite off

properties
{
    texture _BlitTex = black
}

pass "Finish"
{
    varyings
    {
        vec2 uv;
    }

    vertex
    {
        void main()
        {
            uv = vertexUv;
            gl_Position = vec4(vertexPosition, 1.0);
        }
    }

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
