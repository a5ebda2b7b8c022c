// The grass around the hero, with a matrix and properties for each instance.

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
