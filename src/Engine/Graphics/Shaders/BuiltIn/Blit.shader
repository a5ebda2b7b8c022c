// Copies a texture to a whole target.

include "FullScreen"

pass "Blit"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = texture(_BlitTex, uv);
        }
    }
}
