// Grass and flowers: lit like the ground they grow from, so that they belong to it, and moved by the wind at their tips.

include "LitProperties"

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
        vec3 shade;
        vec3 sun;
        mat4x3 shadow;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(vertexPosition);
            world += push(world, 0.0, 1.0 - vertexColor.a);
            vec4 paint = vertexLight();
            vec3 ground = vec3(vertexUv.x, sqrt(max(0.0, 1.0 - dot(vertexUv, vertexUv))), vertexUv.y);
            lightPoint(paint.rgb * _Color.rgb, ground, world, shade, sun);
            shadow = shadowPlace(world + vec3(0.0, 0.08, 0.0));
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(shade + sun * sunReaches(shadow), 1.0);
        }
    }
}
