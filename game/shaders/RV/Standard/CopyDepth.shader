// Keeps the depth of what was drawn, as the number from 0 to 1 that it is.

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
