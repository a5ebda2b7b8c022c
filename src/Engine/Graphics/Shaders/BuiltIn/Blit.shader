// Copies a texture over the whole of a target.

cull off
ztest always
zwrite off

properties
{
    texture _BlitTex = black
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

        void main()
        {
            color = texture(_BlitTex, uv);
        }
    }
}
