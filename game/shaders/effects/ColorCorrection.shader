// Colour correction with a curve for each channel, and saturation.

include "FullScreen"

properties
{
    texture _RgbTex = black
    float _Saturation = 1
}

code
{
    #include "Encoding"
}

pass "Blit"
{
    fragment
    {
        out vec4 color;

        // The curves are defined for sRGB values. Row 0 is for red, 1 for green, 2 for blue.
        float corrected(float value, float row)
        {
            return texture(_RgbTex, vec2(value * (255.0 / 256.0) + 0.5 / 256.0, (row + 0.5) / 4.0)).r;
        }

        vec3 saturated(vec3 light)
        {
            return max(mix(vec3(dot(light, vec3(0.222, 0.707, 0.071))), light, _Saturation), 0.0);
        }

        void main()
        {
            vec4 light = texture(_BlitTex, uv);
            vec3 shown = encode(min(light.rgb, 1.0));
            shown = saturated(vec3(corrected(shown.r, 0.0), corrected(shown.g, 1.0), corrected(shown.b, 2.0)));
            // The curves end at white. Brighter values are mapped like white and keep their excess brightness.
            color = vec4(decode(shown) * saturated(max(light.rgb, 1.0)), light.a);
        }
    }
}
