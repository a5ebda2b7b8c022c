// Objects with vertex colours that rotate about their x axis, like a mill wheel.

properties
{
    float _Speed = 0.5
}

code
{
    global vec4 _Time;               // (t / 20, t, 2t, 3t)

    vec3 placed(vec3 point)
    {
        float angle = _Time.y * _Speed;
        float c = cos(angle), s = sin(angle);
        return vec3(point.x, point.y * c - point.z * s, point.y * s + point.z * c);
    }
}

include "Painted.glsl"
