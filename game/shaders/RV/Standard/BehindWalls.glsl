// Where a wall hides a figure a pale rim of it shows. Its own passes come after this one, and then "InSight.glsl".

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
