// Clouds far away: their own colours, warmer towards the sun, and nearly as dark as the sky at night.

queue 2900
tag RenderType Transparent

include "LitProperties"

code
{
    #include "Air"
    #include "Night.glsl"
    global vec4 _AmbientSky;
}

pass "UniversalForward"
{
    blend SourceAlpha OneMinusSourceAlpha One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec4 look;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(vertexPosition);
            vec3 direction = normalize(world - eyePosition.xyz);
            look = vertexLight() * _Color;
            look.rgb *= (_AmbientSky.rgb * 0.75 + _SunColor.rgb * 0.3) * mix(1.0, 0.25, night());
            look.rgb = mix(look.rgb, skyAt(direction.y), 0.25) + sunHaze(direction) * 1.5;
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = look;
        }
    }
}
