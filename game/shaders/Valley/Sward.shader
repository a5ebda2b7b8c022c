// The grass around the hero, with instance data that the GPU reads from a buffer.

properties
{
    buffer _GrassPointBuffer = vec4      // for each cell: position, colour, form
}

code
{
    #define cellPlace _GrassPointBuffer[gl_InstanceID * 3].xyz
    #define cellColor _GrassPointBuffer[gl_InstanceID * 3 + 1].rgb
    #define cellForm _GrassPointBuffer[gl_InstanceID * 3 + 2]
}

include "Sward.glsl"
