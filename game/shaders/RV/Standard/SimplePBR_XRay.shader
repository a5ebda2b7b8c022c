// The same figures where a wall hides them: a pale rim shows through it.

include "LitProperties"

properties
{
    color _XRayColor = 0.4 0.75 1 1
}

// Comes first, before the figure itself stands in the depth. What is behind another piece of a figure isn't behind a wall.
pass "UniversalForward"
{
    blend SourceAlpha OneMinusSourceAlpha
    ztest Greater
    zwrite off
    stencil reference 1 test NotEqual

    varyings
    {
        vec3 way;
        vec3 normal;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(vertexPosition);
            way = eyePosition.xyz - world;
            normal = normalToWorld(vertexNormal);
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            float rim = 1.0 - abs(dot(normalize(way), normalize(normal)));
            color = vec4(_XRayColor.rgb, 0.15 + 0.75 * rim * rim);
        }
    }
}

include "SimplePBR.glsl"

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
