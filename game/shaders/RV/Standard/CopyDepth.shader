// Copies the depth buffer to a texture, as values from 0 to 1.

include "FullScreen"

pass "CopyDepth"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(texture(_BlitTex, uv).r, 0.0, 0.0, 1.0);
        }
    }
}
