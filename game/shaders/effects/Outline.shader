// Renders the silhouette of solid objects in white, for projected shadows.

tag RenderType Opaque

pass "UniversalForward"
{
    cull off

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
            color = vec4(1.0);
        }
    }
}
