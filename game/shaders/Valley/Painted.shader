// Static objects with vertex colours: houses, rocks. Vertex alpha is 1 minus the emission.

code
{
    vec3 placed(vec3 point)
    {
        return point;
    }
}

include "Painted.glsl"
