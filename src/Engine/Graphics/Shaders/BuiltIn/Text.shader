// Text as a mesh in the scene. The texture contains the coverage of each glyph.

queue 3000
tag RenderType Transparent

properties
{
    color _Color = 1 1 1 1
    texture _MainTex = white
}

code
{
    #include "Encoding"
}

pass "UniversalForward"
{
    blend SourceAlpha OneMinusSourceAlpha One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec2 uv;
        vec4 tint;
    }

    vertex
    {
        void main()
        {
            uv = vertexUv;
            tint = vertexLight() * _Color;
            gl_Position = toClip(toWorld(vertexPosition));
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(forTarget(tint.rgb), tint.a * texture(_MainTex, uv).r);
        }
    }
}
