// Bloom for characters in the interface: extracts bright areas, blurs them by downsampling and upsampling, and adds them to the image.

include "FullScreen"

properties
{
    float _BloomIntensity = 2
    float _BloomThreshold = 1.5
    vector _Curve = 1 1 0.5 0            // start and width of the soft transition around the threshold, what is left of the brightness at its end
}

code
{
    global sampler2D _PrevBloomTex = black;
    global sampler2D _BloomTexture = black;

    vec4 spread(sampler2D from, vec2 at)
    {
        vec2 pixel = 1.0 / vec2(textureSize(from, 0));
        return 0.25 * (texture(from, at + pixel) + texture(from, at - pixel) + texture(from, at + vec2(pixel.x, -pixel.y)) + texture(from, at + vec2(-pixel.x, pixel.y)));
    }
}

pass "Bright"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            vec3 light = spread(_BlitTex, uv).rgb;
            float bright = max(light.r, max(light.g, light.b));
            float soft = clamp((bright - _Curve.x) / _Curve.y, 0.0, 1.0);
            color = vec4(light * max(soft * soft * _Curve.z, bright - _BloomThreshold) / max(bright, 1e-4), 1.0);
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
            color = spread(_BlitTex, uv);
        }
    }
}

pass "Up"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = 0.5 * (texture(_BlitTex, uv) + spread(_PrevBloomTex, uv));
        }
    }
}

pass "Last"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            vec4 light = texture(_BlitTex, uv);
            vec3 glow = texture(_BloomTexture, uv).rgb * _BloomIntensity;
            color = vec4(light.rgb + glow, max(light.a, min(1.0, max(glow.r, max(glow.g, glow.b)))));
        }
    }
}
