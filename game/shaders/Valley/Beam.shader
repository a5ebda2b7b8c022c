// Light shafts in dusty air. The mesh hangs down from an opening, and the shader leans it in the direction of the sun- or moonlight.

queue 3150
tag RenderType Transparent

properties
{
    color _Color = 1 1 1 1
    float _Strength = 0.08
}

code
{
    #include "Air"
    #include "Night.glsl"
    global vec4 _MainLightPosition;  // direction to the light
    global vec4 _MainLightColor;
    global vec4 _Time;               // (t / 20, t, 2t, 3t)
}

pass "UniversalForward"
{
    blend One One
    zwrite off
    cull off

    varyings
    {
        vec3 light;
        vec2 at;
        vec3 side;                   // direction out of the shaft
        vec3 way;
    }

    vertex
    {
        void main()
        {
            vec3 towards = _MainLightPosition.xyz;
            vec3 world = toWorld(vec3(vertexPosition.x, 0.0, vertexPosition.z)) + towards * vertexPosition.y;
            side = normalize(vec3(vertexPosition.x, 0.0, vertexPosition.z));
            side = normalize(side - towards * dot(side, towards));
            way = world - eyePosition.xyz;
            float dust = 0.85 + 0.15 * sin(_Time.y * 0.7 + vertexPosition.y * 0.8);
            light = _Color.rgb * _MainLightColor.rgb * (_Strength * dust * smoothstep(0.45, 0.8, towards.y) * smoothstep(1.5, 6.0, length(way)) * smoothstep(45.0, 20.0, length(way)));
            light *= (1.0 - hazeAt(world).a) * (1.0 - 0.7 * night());
            at = vertexUv;
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            float middle = abs(dot(normalize(way), normalize(side)));
            float along = smoothstep(0.0, 0.55, at.y) * smoothstep(1.0, 0.7, at.y);
            color = vec4(light * (middle * middle * middle * along), 0.0);
        }
    }
}
