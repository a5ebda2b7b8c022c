// The water surface of the sea: large waves in the vertex shader, small ones in the normals, with reflections and glints of the sun.

queue 2950
cull off
zwrite off

properties
{
    float _OceanTime
    float _WaveHeight
    float _Blend
    color _DeepColor
    color _ShallowColor
    texture _Mirror = black
    cube _Surroundings
}

code
{
    #include "Air"

    global sampler2D _CameraDepthTexture = white;

    // The waves: direction, wave number, and fraction of the total height.
    const vec4 waves[6] = vec4[6](
        vec4(0.80, 0.60, 0.18, 0.50), vec4(-0.45, 0.89, 0.29, 0.27), vec4(0.98, -0.20, 0.53, 0.14),
        vec4(0.20, 0.98, 0.97, 0.06), vec4(-0.83, 0.55, 1.9, 0.025), vec4(0.62, -0.78, 3.1, 0.015));

    // Returns the height of the water, and its slope along x and z.
    vec3 waterAt(vec2 place, int first, int count)
    {
        vec3 sum = vec3(0.0);
        for (int i = first; i < first + count; i++)
        {
            float phase = dot(waves[i].xy, place) * waves[i].z + _OceanTime * sqrt(9.8 * waves[i].z);
            float height = waves[i].w * _WaveHeight;
            sum += vec3(sin(phase) * height, waves[i].xy * (cos(phase) * height * waves[i].z));
        }

        return sum;
    }
}

pass "UniversalForward"
{
    blend 5 10
    variants WAVES_HIGH REFLECTS_SCENE REFLECTS_CUBE FOG_LINEAR FOG_DENSE

    varyings
    {
        vec3 world;
        vec4 clip;
        vec2 slope;
    }

    vertex
    {
        void main()
        {
            world = toWorld(vertexPosition);
            vec3 water = waterAt(world.xz, 0, 3);
            float far = distance(world, eyePosition.xyz);
            water *= clamp(1.5 - far / 200.0, 0.0, 1.0);
            world.y += water.x;
            slope = water.yz;
            clip = toClip(world);
            gl_Position = clip;
        }
    }

    fragment
    {
        out vec4 color;

        // Returns the distance between the surface and the ground behind it. Without a depth texture the water is deep everywhere.
        float depthBelow()
        {
            float depth = texture(_CameraDepthTexture, clip.xy / clip.w * 0.5 + 0.5).r;
            return depth >= 1.0 ? 100.0 : projectionMatrix[3][2] / (depth * 2.0 - 1.0 + projectionMatrix[2][2]) - clip.w;
        }

        void main()
        {
            vec2 rise = slope;
    #ifdef WAVES_HIGH
            rise += waterAt(world.xz, 3, 3).yz * clamp(1.0 - distance(world, eyePosition.xyz) / 150.0, 0.0, 1.0) * 2.0;
    #endif
            vec3 normal = normalize(vec3(-rise.x, 1.0, -rise.y));
            vec3 way = normalize(world - eyePosition.xyz);
            vec3 back = reflect(way, normal);
            back.y = abs(back.y);
            float facing = clamp(dot(normal, -way), 0.0, 1.0);
            float mirrored = 0.02 + 0.98 * pow(1.0 - facing, 5.0);

            vec3 reflected = skyAt(back.y) + sunHaze(back);
    #if defined(REFLECTS_SCENE)
            vec4 things = texture(_Mirror, clip.xy / clip.w * 0.5 + 0.5 + normal.xz * 0.08);
            reflected = mix(reflected, things.rgb, things.a);
    #elif defined(REFLECTS_CUBE)
            reflected = texture(_Surroundings, back).rgb;
    #endif

            vec3 light = _SunColor.rgb * clamp(_SunDirection.y, 0.0, 1.0) * 0.6 + _SkyTop.rgb * 0.5;
            vec3 water = mix(_DeepColor.rgb, _ShallowColor.rgb, clamp(facing * 0.5 + rise.x + rise.y, 0.0, 1.0)) * light;
            vec3 steeper = normalize(vec3(-rise.x * 2.5, 1.0, -rise.y * 2.5));
            vec3 glint = _SunColor.rgb * pow(max(dot(reflect(way, steeper), _SunDirection.xyz), 0.0), 700.0);
            float alpha = _Blend > 1.5 ? 1.0 : _Blend > 0.5 ? mix(0.82, 1.0, mirrored) : clamp(depthBelow() * 0.4 + mirrored, 0.0, 1.0);
            color = vec4(withFog(mix(water, reflected, mirrored) + glint, world), alpha);
        }
    }
}
