// Sends each channel of the picture through a curve of its own, and draws colours closer to grey or further from it.

cull off
ztest always
zwrite off

properties
{
    texture _BlitTex = black
    texture _RgbTex = black
    float _Saturation = 1
}

code
{
    #include "Encoding"
}

pass "Blit"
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

    fragment
    {
        out vec4 color;

        // The curves are drawn by eye, so they apply to what displays show. Row 0 is for red, 1 for green, 2 for blue.
        float corrected(float value, float row)
        {
            return texture(_RgbTex, vec2(value * (255.0 / 256.0) + 0.5 / 256.0, (row + 0.5) / 4.0)).r;
        }

        void main()
        {
            vec4 light = texture(_BlitTex, uv);
            vec3 shown = clamp(encode(light.rgb), 0.0, 1.0);
            shown = vec3(corrected(shown.r, 0.0), corrected(shown.g, 1.0), corrected(shown.b, 2.0));
            shown = max(mix(vec3(dot(shown, vec3(0.22, 0.707, 0.071))), shown, _Saturation), 0.0);
            color = vec4(shown * (shown * (shown * 0.305306011 + 0.682171111) + 0.012522878), light.a);
        }
    }
}
