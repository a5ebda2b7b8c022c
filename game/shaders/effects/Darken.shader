// The picture as if through coloured glass.

include "FullScreen"

properties
{
    color _Color = 1 1 1 1
}

pass "Blit"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = texture(_BlitTex, uv) * vec4(_Color.rgb, 1.0);
        }
    }
}
