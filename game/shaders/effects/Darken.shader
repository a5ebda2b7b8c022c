// Multiplies the image by a colour.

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
