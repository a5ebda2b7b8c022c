// Small plants around the camera. Each vertex computes the position of its plant from the square metre of the map: so the mesh can follow
// the camera in steps of a metre, while the plants stay in place.

include "LitProperties"

code
{
    #include "Surface.glsl"

    global sampler2D _heightMap = black;    // red: height, green: density of the meadow
    global vec4 _heightMinMax;
    global int _useHeightMap;

    const float mapSize = 257.0;
    const float reach = 15.0;

    vec4 dice(vec2 square)
    {
        vec4 point = fract(square.xyxy * vec4(0.1031, 0.1030, 0.0973, 0.1099));
        point += dot(point, point.wzxy + 33.33);
        return fract((point.xxyz + point.yzzw) * point.zywx);
    }
}

pass "UniversalForward"
{
    cull off
    variants _ADDITIONAL_LIGHTS

    varyings
    {
        vec3 light;
    }

    vertex
    {
        void main()
        {
            vec2 middle = toWorld(vec3(0.0)).xz;
            vec2 square = floor(middle + 0.5) + vertexUv;
            vec4 chance = dice(square);
            vec2 place = square + chance.xy;
            vec4 ground = textureLod(_heightMap, (place + 0.5) / mapSize, 0.0);

            // Plants grow on meadows, in patches, and get smaller towards the edge.
            float patches = sin(place.x * 0.31 + sin(place.y * 0.23) * 2.0) + sin(place.y * 0.37);
            float size = step(0.99, ground.g) * smoothstep(-0.4, 0.5, patches + chance.z) * (0.7 + 0.6 * chance.z);
            size *= smoothstep(reach, reach - 5.0, distance(place, middle)) * float(_useHeightMap);
            float turn = chance.w * 6.2831853;
            vec3 turned = vec3(vertexPosition.x * cos(turn) - vertexPosition.z * sin(turn), vertexPosition.y, vertexPosition.x * sin(turn) + vertexPosition.z * cos(turn));
            vec3 world = vec3(place.x, mix(_heightMinMax.x, _heightMinMax.y, ground.r), place.y) + turned * size;

            vec3 shade, sun;
            lightPoint(vertexLight().rgb * _Color.rgb, vec3(0.0, 1.0, 0.0), world, shade, sun);
            light = shade + sun * sunReaches(shadowPlace(world + vec3(0.0, 0.08, 0.0)));
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(light, 1.0);
        }
    }
}
