// Grass around the hero. The mesh is a square metre of tufts. Its vertices contain the position of their root (uv) and their stiffness
// (alpha); their colour is a factor of the ground colour. Shaders that include this define the data of a cell:
// cellPlace, cellColor, and cellForm: slope to the east and north, height of the grass, and rotation of the cell.

include "LitProperties"

pass "UniversalForward"
{
    cull off
    variants _ADDITIONAL_LIGHTS

    code
    {
        #include "Surface.glsl"
        #include "Wind.glsl"

        global vec4 _GrassWindow;        // centre and radius of the area with grass
    }

    varyings
    {
        vec3 light;
    }

    vertex
    {
        void main()
        {
            vec3 place = cellPlace;
            vec4 form = cellForm;
            mat2 turn = mat2(cos(form.w), sin(form.w), -sin(form.w), cos(form.w));
            vec2 root = turn * vertexUv;

            // The grass gets smaller towards the edge of the area, so that it doesn't pop up, and thinner before that.
            float away = distance(place.xz + root, _GrassWindow.xz);
            float size = form.z * smoothstep(_GrassWindow.w, _GrassWindow.w * 0.7, away);
            // Fades out when the camera is far away: the area would be visible as a patch, and cost more than all trees.
            size *= clamp(3.3 - 3.3 * toClip(place).w / (projectionMatrix[1][1] * _GrassWindow.w), 0.0, 1.0);
            size *= vertexUv1.x > 0.5 ? smoothstep(15.0, 11.0, away) : 1.0;
            vec2 aside = root + (turn * vertexPosition.xz - root) * size;
            vec3 world = place + vec3(aside.x, vertexPosition.y * size + dot(form.xy, aside), aside.y);
            world += pushLow(world, (1.0 - vertexColor.a) * size);

            vec3 normal = normalize(vec3(-form.x, 1.0, -form.y));
            vec3 paint = vertexLight().rgb * cellColor * 1.35;
            vec3 shade, sun;
            lightPoint(paint, normal, world, shade, sun);
    #ifdef _ADDITIONAL_LIGHTS
            // All cells are one draw call, so they use the lights nearest to the camera. The loop is unrolled, which halves its time.
            vec3 lamps = lampLight(0u, world, normal) + lampLight(1u, world, normal) + lampLight(2u, world, normal) + lampLight(3u, world, normal);
            shade += paint * lamps * lightLeft();
    #endif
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
