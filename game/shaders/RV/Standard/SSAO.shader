// Screen-space ambient occlusion: samples points in a hemisphere above each pixel, and counts those inside of objects.

include "FullScreen"

code
{
    #include "Places"

    global mat4 _CameraProjection;
    global mat4 _InverseProjectionMatrix;
    global sampler2D _NoiseTex = grey;
    global vec4 _SampleKernelArray[64];
    global int _SampleKernelCount;
    global float _SampleKeneralRadius;
    global float Width;
    global float Height;
    global vec4 _BlurRadius;
}

pass "Occlusion"
{
    fragment
    {
        out vec4 color;

        vec3 seenAt(vec2 at, float depth)
        {
            vec4 seen = _InverseProjectionMatrix * vec4(vec3(at, depth) * 2.0 - 1.0, 1.0);
            return seen.xyz / seen.w;
        }

        void main()
        {
            float depth = depthAt(uv);
            vec3 middle = seenAt(uv, depth);
            vec3 normal = normalize(cross(dFdx(middle), dFdy(middle)));
            vec3 chance = texture(_NoiseTex, gl_FragCoord.xy / 4.0).rgb * 2.0 - 1.0 + vec3(fract(gl_FragCoord.xy * 0.618), 0.3);
            vec3 tangent = normalize(chance - normal * dot(chance, normal));
            mat3 turn = mat3(tangent, cross(normal, tangent), normal);

            float hidden = 0.0;
            int count = min(_SampleKernelCount, 64);
            for (int i = 0; i < count; i++)
            {
                vec3 point = middle + turn * _SampleKernelArray[i].xyz * _SampleKeneralRadius;
                vec4 clip = _CameraProjection * vec4(point, 1.0);
                float there = distanceOf(depthAt(clip.xy / clip.w * 0.5 + 0.5));
                hidden += there < -point.z - 0.02 && -point.z - there < _SampleKeneralRadius * 2.0 ? 1.0 : 0.0;
            }

            color = vec4(depth >= 1.0 || count == 0 ? 1.0 : 1.0 - hidden / float(count));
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
            vec2 step = _BlurRadius.xy * 0.5 / vec2(Width, Height);
            color = 0.4 * texture(_BlitTex, uv) + 0.3 * (texture(_BlitTex, uv + step) + texture(_BlitTex, uv - step));
        }
    }
}

include "DarkCorners.glsl"
