// Marks where the figure is seen, for the pieces that come after this one.
pass "UniversalForward"
{
    ztest Equal
    zwrite off
    colormask 0
    stencil reference 1 pass Replace

    vertex
    {
        void main() { gl_Position = toClip(toWorld(vertexPosition)); }
    }

    fragment
    {
        void main() { }
    }
}
