// The placeholder for shaders that are missing or don't compile, in a striking pink.

pass "UniversalForward"
{
    vertex
    {
        void main()
        {
            gl_Position = toClip(toWorld(vertexPosition));
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(1.0, 0.0, 0.6, 1.0);
        }
    }
}
