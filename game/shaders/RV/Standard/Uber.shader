// The final pass: bloom, heat distortion, colour grading with a lookup table (LUT), and anti-aliasing.

include "FullScreen"

code
{
    #include "Encoding"
    #include "Grading.glsl"

    global vec4 _LutScaleOffset;     // 1 / width and 1 / height of the table, last colour along an edge, exposure factor
    global sampler2D _InternalLut = black;
    global vec4 _Tint;               // colour and strength of the bloom
    global sampler2D _BloomTex = black;
    global sampler2D _DistortionMaskTex = black;
    global vec4 _DistortStrength;

    // The table is divided into slices along blue. They are fine enough to read only one: dithering chooses between the two nearest.
    vec3 graded(vec3 light, float chance)
    {
        vec3 place = toTable(light);
        float slice = floor(place.b * (gradingSlices - 1.0) + chance);
        vec2 at = (place.rg * _LutScaleOffset.z + 0.5) * _LutScaleOffset.xy;
        return texture(_InternalLut, vec2(at.x + slice / gradingSlices, at.y)).rgb;
    }
}

pass "Uber"
{
    variants BLOOM_ENABLE BLOOM_SCREEN DISTORTION_ENABLE FXAA

    fragment
    {
        out vec4 color;

        void main()
        {
            vec2 at = uv;
    #ifdef DISTORTION_ENABLE
            at += (texture(_DistortionMaskTex, uv).rg - 0.5) * _DistortStrength.x;
    #endif
    #ifdef DISTORTION_ENABLE
            vec3 light = texture(_BlitTex, at).rgb;
    #else
            vec3 light = texelFetch(_BlitTex, ivec2(gl_FragCoord.xy), 0).rgb;
    #endif
    #ifdef BLOOM_ENABLE
            vec3 glow = texture(_BloomTex, at).rgb * 8.0;
            glow *= glow * (_Tint.rgb * _Tint.a);
    #ifdef BLOOM_SCREEN
            glow *= 1.0 - min(light, 1.0);
    #endif
            light += glow;
    #endif
            float noise = dither(gl_FragCoord.xy);
            color = vec4(graded(light * _LutScaleOffset.w, 0.5 - 255.0 * noise) + noise, 1.0);
    #ifdef FXAA
            color.a = 0.9 * color.g;
    #endif
        }
    }
}

// Anti-aliasing (FXAA): at pixels with high contrast, blurs the image along the edge.
// Alpha contains the brightness. Name plates and everything else that was drawn over the scene have more than white there, and stay sharp.
pass "Smooth"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            ivec2 at = ivec2(gl_FragCoord.xy);
            vec2 pixel = 1.0 / vec2(textureSize(_BlitTex, 0));
            vec4 middle = texelFetch(_BlitTex, at, 0);
            // The average brightness at each corner of the pixel, from the neighbours that meet there.
            vec4 below = textureGather(_BlitTex, uv - 0.5 * pixel, 3), above = textureGather(_BlitTex, uv + 0.5 * pixel, 3);
            float leftDown = dot(below, vec4(0.25)), rightUp = dot(above, vec4(0.25));
            float leftUp = 0.25 * (middle.a + below.x + above.x + texelFetch(_BlitTex, at + ivec2(-1, 1), 0).a);
            float rightDown = 0.25 * (middle.a + below.z + above.z + texelFetch(_BlitTex, at + ivec2(1, -1), 0).a);
            float least = min(middle.a, min(min(leftUp, rightUp), min(leftDown, rightDown)));
            float most = max(middle.a, max(max(leftUp, rightUp), max(leftDown, rightDown)));
            vec2 along = vec2(leftUp + rightUp - leftDown - rightDown, leftUp + leftDown - rightUp - rightDown);
            along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.03 * (leftUp + rightUp + leftDown + rightDown) + 0.004), -8.0, 8.0) * pixel;
            vec4 blurred = 0.5 * (texture(_BlitTex, uv + along * 0.3) + texture(_BlitTex, uv - along * 0.3));
            // A sample that is brighter or darker than all neighbours belongs to another edge.
            bool isEdge = most - least > 0.1 * most + 0.01 && most < 0.95 && blurred.a >= least && blurred.a <= most;
            color = vec4(isEdge ? blurred.rgb : middle.rgb, 1.0);
        }
    }
}

// Colour grading for cameras that render to a texture, which keeps linear light and its alpha.
pass "Texture"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            vec4 seen = texelFetch(_BlitTex, ivec2(gl_FragCoord.xy), 0);
            color = vec4(decode(graded(seen.rgb * _LutScaleOffset.w, 0.5)), seen.a);
        }
    }
}
