// Stars: points of constant size on the screen, which appear as the sky gets dark.

queue 2600
tag RenderType Transparent

include "LitProperties"

code
{
    #include "Air"
    #include "Night.glsl"
    global vec4 _Time;               // (t / 20, t, 2t, 3t)
    global vec4 _ScaledScreenParams; // size of the scene's image in pixels
}

pass "UniversalForward"
{
    blend One One
    zwrite off
    cull off

    varyings
    {
        vec3 light;
        vec2 corner;
    }

    vertex
    {
        void main()
        {
            vec3 way = normalize(directionToWorld(vertexPosition));
            float dark = night();
            float twinkle = 0.8 + 0.2 * sin(_Time.y * (1.5 + 3.0 * vertexUv1.y) + vertexUv1.y * 60.0);
            light = vertexColor.rgb * (vertexColor.a * dark * twinkle * smoothstep(0.02, 0.3, way.y));
            corner = vertexUv;
            gl_Position = toClip(eyePosition.xyz + way * 100.0);
            float size = max(_ScaledScreenParams.y * 0.0021, 1.1) * vertexUv1.x;
            gl_Position.xy += corner * (2.0 * size / _ScaledScreenParams.xy * gl_Position.w);
            gl_Position.z = gl_Position.w * 0.999999;
            if (dark <= 0.0) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(light * smoothstep(1.0, 0.1, dot(corner, corner)), 0.0);
        }
    }
}
