// A swarm of instances of one mesh, drawn in a single call. Each has a position, rotation and opacity, relative to the effect.
// Fades out in fog instead of taking on its colour.

queue 3108
tag RenderType Transparent

properties
{
    texture _MainTex = white
    color _TintColor = 1 1 1 1
    color _AddTexColor = 1 0.824 0.478 1     // colour of the core, which depends on the caster
    vector _Size = 1 1 1 0
    float _StartRotationY = 0                // degrees from the front of the mesh to its direction of flight
    float _Clip = 10                         // sharpness of the texture's edge
    float _Beat = 0                          // wing beats per second; the amplitude grows with the distance from the middle
    float _Brightness = 2
    instanced vector _Pos
    instanced vector _Angle = 1 0 0 0        // quaternion from the direction of flight to +z, with w first
    instanced float _EffectAlpha = 1
}

code
{
    #include "Air"
    global vec4 _Time;                       // (t / 20, t, 2t, 3t)
}

pass "UniversalForward"
{
    blend One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec2 uv;
        vec4 tint;
    }

    vertex
    {
        vec3 turnOnWay(vec3 place)
        {
            float yaw = radians(_StartRotationY), cosine = cos(yaw), sine = sin(yaw);
            place.xz = vec2(place.x * cosine + place.z * sine, place.z * cosine - place.x * sine);
            vec3 axis = -_Angle.yzw;
            return place + 2.0 * cross(axis, cross(axis, place) + _Angle.x * place);
        }

        void main()
        {
            vec3 place = vertexPosition * _Size.xyz;
            float wing = abs(vertexPosition.x);
            place.y += wing * _Size.x * 0.8 * sin(_Time.y * _Beat * 6.283 + dot(_Pos.xy, vec2(7.0, 11.0)));
            vec3 world = toWorld(turnOnWay(place) + _Pos.xyz);
            float seen = (1.0 - hazeAt(world).a) * _Brightness;
            uv = vertexUv;
            tint = vec4(mix(_AddTexColor.rgb, _TintColor.rgb, min(1.0, wing * 3.0)) * vertexLight().rgb * seen, _TintColor.a * _EffectAlpha);
            gl_Position = _EffectAlpha > 0.0 ? toClip(world) : vec4(0.0);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            float there = clamp((texture(_MainTex, uv).a - 0.5) * _Clip + 0.5, 0.0, 1.0) * tint.a;
            color = vec4(tint.rgb * there, there * 0.6);
        }
    }
}
