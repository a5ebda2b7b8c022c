// Screen distortion: a ring that spreads from the centre of the image beyond its edge.

include "FullScreen"

properties
{
    float _WaveStr = 1               // strength
    float _WaveTime = 0              // progress, 0 to 1
    texture _WaveTex = grey          // profile of the ring's strength from its edges to its middle
    texture _BlurTex = black         // the areas that the ring also blurs
}

pass "Blit"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            vec2 size = vec2(textureSize(_BlitTex, 0));
            vec2 way = (uv - 0.5) * vec2(size.x / size.y, 1.0);
            float far = length(way);
            float ring = clamp(1.0 - abs(far - _WaveTime * 1.3) / 0.16, 0.0, 1.0);
            float push = ring * ring * _WaveStr * 0.26 * texture(_WaveTex, vec2(ring, 0.5)).r;
            vec2 at = uv - way / max(far, 1e-4) * push * vec2(size.y / size.x, 1.0);
            vec4 bent = texture(_BlitTex, at);
            float soft = texture(_BlurTex, uv).r * ring;
            vec4 wide = 0.25 * (texture(_BlitTex, at + 3.0 / size) + texture(_BlitTex, at - 3.0 / size)
                + texture(_BlitTex, at + vec2(3.0, -3.0) / size) + texture(_BlitTex, at + vec2(-3.0, 3.0) / size));
            color = mix(bent, wide, soft);
        }
    }
}
