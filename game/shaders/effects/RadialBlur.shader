// Radial blur around a point, stronger with the distance from it.

include "FullScreen"

properties
{
    float _Strength = 2
    float _SampleDist = 0.25
    float _ColorImpact = 1
    vector _Center = 0.5 0.5 0 0
}

pass "Blit"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            vec4 sharp = texture(_BlitTex, uv);
            vec2 way = _Center.xy - uv;
            float far = length(way);
            way *= _SampleDist * 0.2 / max(far, 1e-4);
            vec3 drawn = sharp.rgb;
            for (int i = 1; i <= 4; i++) drawn += texture(_BlitTex, uv + way * float(i) * 0.25).rgb + texture(_BlitTex, uv - way * float(i) * 0.25).rgb;
            color = vec4(mix(sharp.rgb, drawn / 9.0, clamp(far * _Strength * _ColorImpact, 0.0, 1.0)), sharp.a);
        }
    }
}
