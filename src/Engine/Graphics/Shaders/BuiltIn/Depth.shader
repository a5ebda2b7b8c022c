// Lays the depth that a texture holds over a target.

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
