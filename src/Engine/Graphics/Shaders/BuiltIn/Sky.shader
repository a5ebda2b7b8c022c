// A clear sky with a gradient from the horizon upwards, haze, and the disc of the sun or moon.

cull off
zwrite off
ztest lessequal

code
{
    #include "Air"
}

pass "Sky"
{
    varyings
    {
        vec3 way;
    }

    vertex
    {
        void main()
        {
            gl_Position = vec4(vertexPosition.xy, 1.0, 1.0);
            vec4 far = inverse(viewProjection) * gl_Position;
            way = far.xyz / far.w - eyePosition.xyz;
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec3 direction = normalize(way);
            vec3 sky = mix(skyAt(direction.y), _SkyGround.rgb, clamp(-direction.y * 6.0, 0.0, 1.0));
            float towards = max(dot(direction, _SunDirection.xyz), 0.0);
            float disc = smoothstep(0.99955, 0.9998, towards);
            color = vec4(sky + sunHaze(direction) + _SunColor.rgb * disc * 4.0, 1.0);
        }
    }
}
