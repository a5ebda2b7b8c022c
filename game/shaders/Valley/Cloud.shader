// Distant clouds: with colours of their own, warmer towards the sun, and transparent at night.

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
            // If they were darker than the sky, they would look like hills.
            float dark = night();
            look.rgb *= (_AmbientSky.rgb * 0.75 + _SunColor.rgb * 0.3) * mix(1.0, 0.45, dark);
            look.rgb = mix(look.rgb, skyAt(direction.y), mix(0.25, 0.5, dark)) + sunHaze(direction) * 1.5;
            look.a *= mix(1.0, 0.6, dark);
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
