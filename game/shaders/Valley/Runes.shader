// Runes carved into stone. Now and then a light runs through them, from the bottom up.

queue 3000
tag RenderType Transparent

properties
{
    color _Color = 0.45 0.85 1 1
    vector _FlowParams               // y: position of the light, w: its strength
}

code
{
    #include "Air"
}

pass "UniversalForward"
{
    blend One One
    zwrite off

    varyings
    {
        vec2 uv;
        float seen;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(vertexPosition);
            uv = vertexUv;
            seen = 1.0 - hazeAt(world).a;
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            // A line that winds between two others, with a knot at each turn.
            float height = uv.y * 4.0;
            float winding = abs(fract(height) - 0.5) * 2.0;
            float away = min(abs(uv.x - 0.28 - 0.44 * winding), abs(abs(uv.x - 0.5) - 0.36));
            vec2 knot = vec2(uv.x - 0.5, (fract(height * 2.0) - 0.5) * 0.24);
            away = min(away, abs(length(knot) - 0.07));
            float carved = smoothstep(0.035, 0.015, away);

            // Bright at its head, fading behind it.
            float behind = _FlowParams.y * 1.6 - uv.y;
            float light = _FlowParams.w * (behind > 0.0 ? exp(-behind * 4.0) : exp(-behind * behind * 300.0));
            color = vec4(_Color.rgb * (carved * seen * (0.1 + 2.2 * light)), 0.0);
        }
    }
}
