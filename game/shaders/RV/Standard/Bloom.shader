// Bloom. Passes 0 to 4 downsample the bright areas, pass 5 adds a level to the next larger one.
// Values are stored as an eighth of their square root: this fits into 8 bits per channel, which are read far faster.

include "FullScreen"

code
{
    global vec4 _Params;             // scatter, maximum brightness, threshold, half the width of its soft transition
    global vec4 _Weights;            // weights of levels 1 to 4

    vec2 pixel()
    {
        return 1.0 / vec2(textureSize(_BlitTex, 0));
    }

    // Returns the average of 16 pixels: each of four bilinear samples lies between four of them.
    vec3 around(vec2 at, vec2 reach)
    {
        return 0.25 * (texture(_BlitTex, at + reach).rgb + texture(_BlitTex, at - reach).rgb
            + texture(_BlitTex, at + vec2(reach.x, -reach.y)).rgb + texture(_BlitTex, at + vec2(-reach.x, reach.y)).rgb);
    }

    // Returns the light above the threshold, with a soft transition.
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
