// People, who have their colours on their corners like all else in the valley.

code
{
    #include "../RV/Standard/FigureLight.glsl"
    #define AMBIENT figureLight

    vec3 placed(vec3 point)
    {
        return point;
    }
}

include "Painted.glsl"
