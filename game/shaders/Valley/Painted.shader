// Houses, rocks, ground: whatever stands still and has its colours on its corners. Their alpha says how little they glow.

code
{
    vec3 placed(vec3 point)
    {
        return point;
    }
}

include "Painted.glsl"
