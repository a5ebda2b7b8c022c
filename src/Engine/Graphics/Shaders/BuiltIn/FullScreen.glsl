// State and vertex shader for full-screen passes.

cull off
ztest always
zwrite off

properties
{
    texture _BlitTex = black
}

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
