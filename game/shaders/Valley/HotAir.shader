// Heat distortion above a fire. Invisible itself: it distorts the image behind it.

queue 3000
tag RenderType Transparent

pass "DistortionMask"
{
    blend SourceAlpha OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec2 at;
    }

    vertex
    {
        void main()
        {
            // A billboard that rotates about the vertical axis only.
            vec3 root = toWorld(vec3(0.0)), aside = normalize(cross(vec3(0.0, 1.0, 0.0), eyePosition.xyz - root));
            at = vertexUv;
            gl_Position = toClip(root + aside * length(directionToWorld(vec3(vertexPosition.x, 0.0, 0.0))) * sign(vertexPosition.x) + directionToWorld(vec3(0.0, vertexPosition.y, 0.0)));
        }
    }

    fragment
    {
        out vec4 color;
        global vec4 _Time;               // (t / 20, t, 2t, 3t)

        void main()
        {
            vec2 rise = vec2(at.x * 9.0, at.y * 7.0 - _Time.y * 4.0);
            vec2 push = sin(rise.yx + 1.3 * sin(rise + _Time.y)) * 0.5 + 0.5;
            vec2 side = at * 2.0 - 1.0;
            color = vec4(push, 0.0, smoothstep(1.0, 0.2, length(side)));
        }
    }
}
