// Grass and flowers: lit like the ground below them, so that they blend in, with wind animation at their tips.

include "LitProperties"

properties
{
    float _Sea                   // 1 for flowers of a flower field, which has wind of its own
}

code
{
    #include "Surface.glsl"
    #include "Wind.glsl"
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
            vec3 world = toWorld(vertexPosition);
            world += pushLow(world, 1.0 - vertexColor.a) + _Sea * seaPush(world, 1.0 - vertexColor.a);
            vec4 paint = vertexLight();
            vec3 ground = normalize(directionToWorld(vec3(vertexUv.x, sqrt(max(0.0, 1.0 - dot(vertexUv, vertexUv))), vertexUv.y)));
            vec3 shade, sun;
            lightPoint(paint.rgb * _Color.rgb, ground, world, shade, sun);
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
