// Depth of field: blurs horizontally, then vertically, and uses the blurred image outside of the focus range.

include "FullScreen"

properties
{
    float _BlurSize = 10
    float _FocusDistance = 0.5    // distance of the focus, as a fraction of the far plane's
    float _FocusRange = 0.1       // distance from the focus at which everything is blurred, as the same fraction
}

code
{
    #include "Places"

    vec4 blurred(vec2 step)
    {
        step *= _BlurSize / (8.0 * vec2(textureSize(_BlitTex, 0)));
        vec4 sum = texture(_BlitTex, uv) * 0.29;
        for (int i = 1; i <= 3; i++) sum += (texture(_BlitTex, uv + step * float(i)) + texture(_BlitTex, uv - step * float(i))) * (0.2 - 0.0408333 * float(i));
        return sum;
    }
}

pass "Across"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = blurred(vec2(1.0, 0.0));
        }
    }
}

pass "Down"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = blurred(vec2(0.0, 1.0));
        }
    }
}

pass "Focus"
{
    code
    {
        global sampler2D _BlurTex = black;
        global vec4 _ProjectionParams;       // w: 1 / far plane
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            float off = abs(distanceOf(depthAt(uv)) * _ProjectionParams.w - _FocusDistance);
            color = mix(texture(_BlitTex, uv), texture(_BlurTex, uv), smoothstep(_FocusRange * 0.3, _FocusRange, off));
        }
    }
}
