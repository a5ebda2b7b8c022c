// The last look at the picture: glow, shimmering air and smooth edges, then every colour as the grading table has it.

include "FullScreen"

code
{
    #include "Encoding"
    #include "Grading.glsl"

    global vec4 _LutScaleOffset;     // 1 / width and 1 / height of the table, its last slice, exposure
    global sampler2D _InternalLut = black;
    global vec4 _Tint;               // colour and strength of the glow
    global sampler2D _BloomTex = black;
    global sampler2D _DistortionMaskTex = black;
    global vec4 _DistortStrength;
}

pass "Uber"
{
    variants BLOOM_ENABLE BLOOM_SCREEN DISTORTION_ENABLE FXAA

    fragment
    {
        out vec4 color;

        // The table is cut along blue: two slices lie on either side of a colour.
        vec3 graded(vec3 light)
        {
            vec3 place = toTable(light) * _LutScaleOffset.z;
            float slice = floor(place.b);
            vec2 at = (place.rg + 0.5) * _LutScaleOffset.xy;
            at.x += slice * _LutScaleOffset.y;
            vec3 before = texture(_InternalLut, at).rgb;
            vec3 after = texture(_InternalLut, at + vec2(_LutScaleOffset.y, 0.0)).rgb;
            return mix(before, after, place.b - slice);
        }

    #ifdef FXAA
        // Green is most of what eyes call bright, and one number of each pixel is enough to find edges.
        float brightnessAt(vec2 at)
        {
            return sqrt(dot(textureGather(_BlitTex, at, 1), vec4(0.25)));
        }

        // Blurs along edges: where neighbours differ much, the picture is read to both sides in the edge's direction (FXAA).
        vec3 smoothed(vec2 at)
        {
            vec2 pixel = 1.0 / vec2(textureSize(_BlitTex, 0));
            vec3 middle = texture(_BlitTex, at).rgb;
            float here = sqrt(middle.g);
            float leftUp = brightnessAt(at + pixel * vec2(-0.5, 0.5)), rightUp = brightnessAt(at + pixel * 0.5);
            float leftDown = brightnessAt(at - pixel * 0.5), rightDown = brightnessAt(at + pixel * vec2(0.5, -0.5));
            float least = min(here, min(min(leftUp, rightUp), min(leftDown, rightDown)));
            float most = max(here, max(max(leftUp, rightUp), max(leftDown, rightDown)));
            vec2 along = vec2(leftUp + rightUp - leftDown - rightDown, leftUp + leftDown - rightUp - rightDown);
            along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.03 * (leftUp + rightUp + leftDown + rightDown) + 0.004), -8.0, 8.0) * pixel;
            vec3 blurred = 0.5 * (texture(_BlitTex, at + along * 0.3).rgb + texture(_BlitTex, at - along * 0.3).rgb);
            // What lies beyond the neighbours belongs to another edge.
            float found = sqrt(blurred.g);
            return most - least < 0.1 * most + 0.01 || found < least || found > most ? middle : blurred;
        }
    #endif

        void main()
        {
            vec2 at = uv;
    #ifdef DISTORTION_ENABLE
            at += (texture(_DistortionMaskTex, uv).rg - 0.5) * _DistortStrength.x;
    #endif
    #if defined(FXAA)
            vec3 light = smoothed(at);
    #elif defined(DISTORTION_ENABLE)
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
            color = vec4(graded(light * _LutScaleOffset.w) + dither(gl_FragCoord.xy), 1.0);
        }
    }
}
