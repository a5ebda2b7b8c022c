// Lays the depth that a texture holds over a target.

cull off
ztest always
colormask 0

properties
{
    texture _BlitTex = white
}

pass "Depth"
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
        void main()
        {
            gl_FragDepth = texture(_BlitTex, uv).r;
        }
    }
}
