// Computes the colour grading lookup table (LUT) for the final pass.

include "FullScreen"

properties
{
    vector _Lut_Params               // colours along an edge, half a pixel, size / (size - 1)
    vector _ColorBalance = 1 1 1 0
    vector _ColorFilter = 1 1 1 1
    vector _HueSatCon = 0 1 1 0      // hue shift, saturation, contrast
    vector _ChannelMixerRed = 1 0 0 0
    vector _ChannelMixerGreen = 0 1 0 0
    vector _ChannelMixerBlue = 0 0 1 0
    vector _Shadows = 1 1 1 0
    vector _Midtones = 1 1 1 0
    vector _Highlights = 1 1 1 0
    vector _ShaHiLimits = 0 0.3 0.55 1
    vector _SplitShadows = 0.5 0.5 0.5 0
    vector _SplitHighlights = 0.5 0.5 0.5 0
    vector _Lift
    vector _Gamma = 1 1 1 0
    vector _Gain = 1 1 1 0
    texture _CurveMaster = grey
    texture _CurveRed = grey
    texture _CurveGreen = grey
    texture _CurveBlue = grey
    texture _CurveHueVsHue = grey
    texture _CurveHueVsSat = grey
    texture _CurveSatVsSat = grey
    texture _CurveLumVsSat = grey
}

code
{
    #include "Encoding"
    #include "Grading.glsl"

    float luminance(vec3 light)
    {
        return dot(light, vec3(0.2126729, 0.7151522, 0.072175));
    }

    // Conversion to the cone responses of the eye (LMS), and back.
    const mat3 toCones = mat3(0.390405, 0.0708416, 0.0231082, 0.549941, 0.963172, 0.128021, 0.00892632, 0.00135775, 0.936245);
    const mat3 fromCones = mat3(2.85847, -0.210182, -0.041812, -1.62879, 1.15820, -0.118169, -0.0248910, 0.000324281, 1.06867);

    vec3 toHue(vec3 light)
    {
        vec4 p = mix(vec4(light.bg, -1.0, 2.0 / 3.0), vec4(light.gb, 0.0, -1.0 / 3.0), step(light.b, light.g));
        vec4 q = mix(vec4(p.xyw, light.r), vec4(light.r, p.yzx), step(p.x, light.r));
        float range = q.x - min(q.w, q.y);
        return vec3(abs(q.z + (q.w - q.y) / (6.0 * range + 1e-4)), range / (q.x + 1e-4), q.x);
    }

    vec3 fromHue(vec3 hue)
    {
        vec3 sides = abs(fract(hue.x + vec3(1.0, 2.0 / 3.0, 1.0 / 3.0)) * 6.0 - 3.0);
        return hue.z * mix(vec3(1.0), clamp(sides - 1.0, 0.0, 1.0), hue.y);
    }

    // Grading in linear light: white balance, colour filter, channel mixer, and the brightness of shadows, midtones and highlights.
    vec3 mixed(vec3 light)
    {
        light = fromCones * (toCones * light * _ColorBalance.rgb);
        // Contrast is relative to middle grey, on a logarithmic scale.
        light = exp2((log2(max(light, 1e-5) / 0.18)) * _HueSatCon.z) * 0.18 * _ColorFilter.rgb;
        light = max(vec3(dot(light, _ChannelMixerRed.rgb), dot(light, _ChannelMixerGreen.rgb), dot(light, _ChannelMixerBlue.rgb)), 0.0);

        float bright = luminance(light);
        float dark = 1.0 - smoothstep(_ShaHiLimits.x, _ShaHiLimits.y, bright), high = smoothstep(_ShaHiLimits.z, _ShaHiLimits.w, bright);
        light *= _Shadows.rgb * dark + _Midtones.rgb * (1.0 - dark - high) + _Highlights.rgb * high;
        light = light * _Gain.rgb + _Lift.rgb;
        return sign(light) * pow(abs(light), _Gamma.rgb);
    }

    vec3 softLight(vec3 base, vec3 tint)
    {
        return mix(sqrt(base) * (2.0 * tint - 1.0) + 2.0 * base * (1.0 - tint), 2.0 * base * tint + base * base * (1.0 - 2.0 * tint), step(tint, vec3(0.5)));
    }

    vec3 toned(vec3 light)
    {
        light = max(light, 0.0);
#if defined(_TONEMAP_ACES)
        // Filmic tone mapping: deep shadows, and bright colours that fade to white.
        return clamp(light * (2.51 * light + 0.03) / (light * (2.43 * light + 0.59) + 0.14), 0.0, 1.0);
#elif defined(_TONEMAP_NEUTRAL)
        // Neutral tone mapping, which preserves hues: it compresses the brightness, and only the excess fades to white.
        float most = max(light.r, max(light.g, light.b));
        float bent = most < 0.6 ? most : 0.6 + (most - 0.6) / (1.0 + (most - 0.6) / 0.4);
        vec3 kept = light * (bent / max(most, 1e-4));
        return mix(kept, vec3(bent), 0.7 * (1.0 - 1.0 / (1.0 + 0.12 * max(most - bent, 0.0))));
#else
        return filmic(light);
#endif
    }

    float onCurve(sampler2D curve, float at)
    {
        return texture(curve, vec2(at * (127.0 / 128.0) + 0.5 / 128.0, 0.5)).r;
    }
}

pass "LutBuilder"
{
    variants _TONEMAP_ACES _TONEMAP_NEUTRAL

    fragment
    {
        out vec4 color;

        // The grading curves are defined for sRGB values.
        vec3 onCurves(vec3 shown)
        {
            float bright = luminance(shown);
            float dark = clamp(1.0 - bright + _SplitShadows.w, 0.0, 1.0);
            shown = softLight(shown, mix(vec3(0.5), _SplitShadows.rgb, dark));
            shown = softLight(shown, mix(vec3(0.5), _SplitHighlights.rgb, 1.0 - dark));

            vec3 hue = toHue(shown);
            float saturation = 4.0 * onCurve(_CurveHueVsSat, hue.x) * onCurve(_CurveSatVsSat, hue.y) * 2.0 * onCurve(_CurveLumVsSat, bright);
            hue.x = fract(hue.x + _HueSatCon.x + onCurve(_CurveHueVsHue, hue.x) - 0.5);
            shown = fromHue(hue);
            bright = luminance(shown);
            shown = clamp(vec3(bright) + (shown - bright) * saturation * _HueSatCon.y, 0.0, 1.0);

            shown = vec3(onCurve(_CurveMaster, shown.r), onCurve(_CurveMaster, shown.g), onCurve(_CurveMaster, shown.b));
            return vec3(onCurve(_CurveRed, shown.r), onCurve(_CurveGreen, shown.g), onCurve(_CurveBlue, shown.b));
        }

        void main()
        {
            vec2 cell = floor(gl_FragCoord.xy);
            float size = _Lut_Params.x, slice = floor(cell.x / size);
            vec3 light = fromTable(vec3(vec2(cell.x - slice * size, cell.y) / (size - 1.0), slice / (gradingSlices - 1.0)));
            color = vec4(onCurves(clamp(encode(toned(mixed(light))), 0.0, 1.0)), 1.0);
        }
    }
}
