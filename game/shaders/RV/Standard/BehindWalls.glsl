// X-ray effect: shows a pale rim of a character that is hidden by a wall. The character's own passes follow, and then "InSight.glsl".

include "LitProperties"

properties
{
    color _XRayColor = 0.4 0.75 1 1
}

// Drawn before the character writes its depth. The stencil excludes parts that are hidden only by another part of the character.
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
