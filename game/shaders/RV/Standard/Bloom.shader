// The glow around bright things. Passes 0 to 4 make ever smaller copies of it, pass 5 lays one over the next larger.
// It is kept as an eighth of its square root: that fits into eight bits a channel, which are read far faster.

include "FullScreen"

code
{
    global vec4 _Params;             // how far the glow scatters, the most a pixel may glow, where it begins, how softly
    global vec4 _Weights;            // what levels 1 to 4 keep of the one before

    vec2 pixel()
    {
        return 1.0 / vec2(textureSize(_BlitTex, 0));
    }

    // Four samples between the pixels read sixteen of them.
    vec3 around(vec2 at, vec2 reach)
    {
        return 0.25 * (texture(_BlitTex, at + reach).rgb + texture(_BlitTex, at - reach).rgb
            + texture(_BlitTex, at + vec2(reach.x, -reach.y)).rgb + texture(_BlitTex, at + vec2(-reach.x, reach.y)).rgb);
    }

    // What lies above the threshold, with a soft beginning.
    vec3 bright(vec3 light)
    {
        light = min(light, _Params.y);
        float most = max(light.r, max(light.g, light.b));
        float soft = clamp(most - _Params.z + _Params.w, 0.0, 2.0 * _Params.w);
        soft = soft * soft / (4.0 * _Params.w + 1e-4);
        return light * (max(most - _Params.z, soft) / max(most, 1e-4));
    }
}

pass "Level 0"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(sqrt(bright(around(uv, pixel()))) * 0.125, 1.0);
        }
    }
}

pass "Level 1"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(around(uv, pixel()) * _Weights.x, 1.0);
        }
    }
}

pass "Level 2"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(around(uv, pixel()) * _Weights.y, 1.0);
        }
    }
}

pass "Level 3"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(around(uv, pixel()) * _Weights.z, 1.0);
        }
    }
}

pass "Level 4"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(around(uv, pixel()) * _Weights.w, 1.0);
        }
    }
}

pass "Up"
{
    blend SourceAlpha OneMinusSourceAlpha

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(around(uv, 0.5 * pixel()), mix(0.05, 0.95, _Params.x));
        }
    }
}
