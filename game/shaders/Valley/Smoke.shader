// Smoke: puffs that rise, grow and drift with the wind.

queue 3100
tag RenderType Transparent

include "LitProperties"

code
{
    #include "Lighting"
    #include "Air"
    global vec4 _Time;               // (t / 20, t, 2t, 3t)
}

pass "UniversalForward"
{
    blend SourceAlpha OneMinusSourceAlpha One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec4 look;
        vec2 corner;
    }

    vertex
    {
        void main()
        {
            float age = fract(vertexPosition.y + _Time.y * 0.07);
            vec3 world = toWorld(vec3(0.0, age * vertexPosition.z, 0.0));
            world.xz += vec2(2.6, 0.9) * age * age + 0.25 * sin(vec2(5.0, 7.0) * age + vertexPosition.y * 40.0);
            vec3 right = vec3(viewMatrix[0].x, viewMatrix[1].x, viewMatrix[2].x);
            vec3 up = vec3(viewMatrix[0].y, viewMatrix[1].y, viewMatrix[2].y);
            corner = vertexUv;
            world += (right * corner.x + up * corner.y) * (0.3 + 0.9 * age);
            vec3 light = ambientLight(vec3(0.0, 1.0, 0.0)) + _MainLightColor.rgb * 0.35;
            look = vec4(withFog(_Color.rgb * light, world), 0.5 * smoothstep(0.0, 0.08, age) * (1.0 - age));
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(look.rgb, look.a * smoothstep(1.0, 0.35, dot(corner, corner)));
        }
    }
}
