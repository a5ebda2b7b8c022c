// One can see through a figure, but not into it. Its own passes come after this one, and then "HalfThere.glsl".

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
