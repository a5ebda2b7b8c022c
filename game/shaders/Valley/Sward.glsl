// The grass in the window around the hero. Its mesh is a square metre of tufts, whose corners know their root (uv) and how firmly they
// hold (alpha); their colour is a share of the ground's. Whoever includes this says what a cell brings:
// cellPlace, cellColor, and cellForm: how the ground rises to the east and north, how high grass grows, and which way the cell is turned.

include "LitProperties"

pass "UniversalForward"
{
    cull off
    variants _ADDITIONAL_LIGHTS

    code
    {
        #include "Surface.glsl"
        #include "Wind.glsl"

        global vec4 _GrassWindow;        // its middle, and how far it reaches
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

            // It gets smaller towards the edge of the window, so that nobody sees it come, and thinner before that.
            float away = distance(place.xz + root, _GrassWindow.xz);
            float size = form.z * smoothstep(_GrassWindow.w, _GrassWindow.w * 0.7, away);
            // From afar the window would be a patch of its own, and cost more than all trees.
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
            // The window is drawn as one thing, so it takes the lamps next to the eye. They are written out: in a loop they take twice as long.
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
