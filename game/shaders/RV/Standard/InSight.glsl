// Marks the visible pixels of a character in the stencil buffer, for the x-ray passes of its other parts.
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
