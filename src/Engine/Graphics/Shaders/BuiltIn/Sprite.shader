// Draws an unlit, transparent texture.

queue 3000
tag RenderType Transparent

properties
{
    color _Color = 1 1 1 1
    texture _MainTex = white
    float _Stencil = 0
    float _StencilComp = 8
    float _StencilReadMask = 255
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
    stencil reference _Stencil test _StencilComp read _StencilReadMask

    varyings
    {
        vec2 uv;
        vec4 tint;
    }

    vertex
    {
        void main()
        {
            uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
            tint = vertexLight() * _Color;
            gl_Position = toClip(toWorld(vertexPosition));
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = texture(_MainTex, uv) * tint;
            color.rgb = forTarget(color.rgb);
        }
    }
}
