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
            // Half a step of noise hides the steps of 8 bits in wide, soft gradients.
            float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
            color = vec4(encode(filmic(light)) + noise / 255.0, 1.0);
        }
    }
}
