// Copies a texture over the whole of a target.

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
