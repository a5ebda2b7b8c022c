// Writes the depth from a texture to the depth buffer of a target.

include "FullScreen"

zwrite on
colormask 0

pass "Depth"
{
    fragment
    {
        void main()
        {
            gl_FragDepth = texture(_BlitTex, uv).r;
        }
    }
}
