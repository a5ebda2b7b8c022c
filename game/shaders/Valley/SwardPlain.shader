// The grass around the hero, each of whose cells is drawn with a matrix and values of its own.

code
{
    #define cellPlace toWorld(vec3(0.0))
    #define cellColor _Color.rgb
    #define cellForm _Attribute
}

include "Sward.glsl"

properties
{
    instanced vector _Color
    instanced vector _Attribute
}
