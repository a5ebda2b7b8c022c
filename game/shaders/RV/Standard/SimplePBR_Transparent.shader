// The same figures, while one can see through them, but not into them.

queue 3000

include "LitProperties"

// Only what is nearest to the eye will show.
pass "UniversalForward"
{
    colormask 0

    vertex
    {
        void main()
        {
            gl_Position = toClip(toWorld(vertexPosition));
        }
    }

    fragment
    {
        void main()
        {
        }
    }
}

include "SimplePBR.glsl"

properties
{
    float _SrcBlend = 5
    float _DstBlend = 10
    float _Opacity = 0.45
}
