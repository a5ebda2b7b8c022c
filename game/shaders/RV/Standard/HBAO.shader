// Horizon-based ambient occlusion: estimates how far the surroundings of each pixel rise above its horizon, blurs the result and applies it
// to the image. It fades out with the distance, where it would look like dirt in the fog.

include "FullScreen"

code
{
    #include "Places"

    global vec4 _ScreenToView;           // transforms uv to x and y at a distance of one metre
    global vec4 _Radius;                 // half the radius in pixels at one metre, -1 / radius²
    global float _MaxRadiusPixels;
    global float _AngleBias;             // sine of the angle above the surface up to which nothing is darkened
    global float _AOIntensity;
    global vec4 _BlurRadius;

    const float end = 60.0;
}

pass "Occlusion"
{
    fragment
    {
        out vec4 color;

        vec3 seenAt(vec2 at)
        {
            float far = distanceOf(depthAt(at));
            return vec3((at * _ScreenToView.xy + _ScreenToView.zw) * far, far);
        }

        // Returns the slope from a pixel to that of two opposite neighbours which is closer in depth, and so on the same surface.
        vec3 slope(vec3 middle, vec3 before, vec3 after)
        {
            vec3 back = middle - before, ahead = after - middle;
            return abs(back.z) < abs(ahead.z) ? back : ahead;
        }

        void main()
        {
            vec2 pixel = 1.0 / vec2(textureSize(_CameraDepthTexture, 0));
            vec3 middle = seenAt(uv);
            vec3 normal = normalize(cross(slope(middle, seenAt(uv - vec2(pixel.x, 0.0)), seenAt(uv + vec2(pixel.x, 0.0))),
                slope(middle, seenAt(uv - vec2(0.0, pixel.y)), seenAt(uv + vec2(0.0, pixel.y)))));
            normal = normal.z > 0.0 ? -normal : normal;

            float reach = min(_Radius.x * 5.0 / middle.z, _MaxRadiusPixels);
            float turn = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) * 1.5707963;
            vec2 way = vec2(cos(turn), sin(turn)) * reach * pixel;
            float hidden = 0.0;
            for (int i = 0; i < 4; i++)
            {
                for (int k = 1; k <= 2; k++)
                {
                    vec3 rise = seenAt(uv + way * (0.5 * float(k) - 0.2)) - middle;
                    float square = dot(rise, rise);
                    hidden += clamp(dot(normal, rise) * inversesqrt(square + 1e-6) - _AngleBias, 0.0, 1.0) * clamp(1.0 + square * _Radius.y, 0.0, 1.0);
                }

                way = vec2(-way.y * pixel.x / pixel.y, way.x * pixel.y / pixel.x);
            }

            color = vec4(1.0 - clamp(hidden * 0.25 * _AOIntensity, 0.0, 1.0) * clamp((end - middle.z) * 0.05, 0.0, 1.0));
        }
    }
}

pass "Blur"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            vec2 step = _BlurRadius.xy * 0.5 / vec2(textureSize(_BlitTex, 0));
            color = 0.25 * (texture(_BlitTex, uv + step) + texture(_BlitTex, uv - step)
                + texture(_BlitTex, uv + vec2(step.x, -step.y)) + texture(_BlitTex, uv + vec2(-step.x, step.y)));
        }
    }
}

include "DarkCorners.glsl"
