// Lens flare: sprites on the line from a light through the centre of the screen. Hidden together with the light.

queue 3900
tag RenderType Transparent

properties
{
    texture _MainTex = white
    vector _WorldPosRadius = 0 0 0 1         // position of the light and its radius
    vector _FadeData = 1 3 10 50             // distances between which it fades in, and out again
}

pass "UniversalForward"
{
    blend One One
    zwrite off
    ztest always
    cull off

    varyings
    {
        vec2 at;
        vec3 tint;
    }

    vertex
    {
        #include "Places"

        // Returns the fraction of the light's disc that isn't hidden.
        float shown(vec2 middle, vec2 reach)
        {
            float free = 0.0;
            for (int i = 0; i < 8; i++)
            {
                float turn = float(i) * 0.7853982;
                free += step(0.99999, depthAt(middle + vec2(cos(turn), sin(turn)) * reach * (i % 2 == 0 ? 0.5 : 1.0)));
            }

            return free / 8.0;
        }

        void main()
        {
            vec4 light = toClip(_WorldPosRadius.xyz);
            vec2 middle = light.xy / max(light.w, 1e-4), shape = vec2(projectionMatrix[0][0] / projectionMatrix[1][1], 1.0);
            vec2 way = -middle * vertexUv1.x + middle;
            float turn = vertexUv1.y < 0.0 ? atan(middle.y, middle.x / shape.x) : radians(vertexUv1.y);
            // The texture coordinates of the mesh run downwards within each sprite.
            vec2 corner = vec2(vertexPosition.x, -vertexPosition.y) * vertexUv2;
            corner = vec2(corner.x * cos(turn) - corner.y * sin(turn), corner.x * sin(turn) + corner.y * cos(turn)) * shape;

            float far = distance(_WorldPosRadius.xyz, eyePosition.xyz);
            float fade = smoothstep(_FadeData.x, _FadeData.y, far) * (1.0 - smoothstep(_FadeData.z, _FadeData.w, far));
            vec2 edge = smoothstep(vec2(1.25), vec2(0.9), abs(middle));
            float strength = light.w > 0.0 ? shown(middle * 0.5 + 0.5, _WorldPosRadius.w * 0.02 * shape) * fade * edge.x * edge.y : 0.0;
            tint = vertexLight().rgb * strength;
            at = vertexUv;
            gl_Position = strength > 0.0 ? vec4(way + corner, 0.0, 1.0) : vec4(2.0, 2.0, 2.0, 1.0);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(texture(_MainTex, at).rgb * tint, 0.0);
        }
    }
}
