// Depth pre-pass for transparent characters, so that their inner surfaces stay hidden. Their own passes follow, and then "HalfThere.glsl".

queue 3000

include "LitProperties"

// Writes only the depth: afterwards only the nearest surface passes the depth test.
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
