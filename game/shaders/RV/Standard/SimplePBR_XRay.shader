// The same figures where a wall hides them: a pale rim shows through it.

include "LitProperties"

properties
{
    color _XRayColor = 0.4 0.75 1 1
}

// Comes first, before the figure itself stands in the depth.
pass "UniversalForward"
{
    blend SourceAlpha OneMinusSourceAlpha
    ztest Greater
    zwrite off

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
