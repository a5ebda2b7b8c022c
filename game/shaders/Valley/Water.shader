// Water with a soft shore: transparent where it is shallow, with reflections of sky and hills, and glints of the sun.
// Vertex colours: red is the depth, green the foam, alpha the opacity.

queue 3000
tag RenderType Transparent

properties
{
    color _Shallow = 0.47 0.74 0.68 1
    color _Deep = 0.1 0.4 0.46 1
    color _Hills = 0.24 0.42 0.38 1
    float _HillHeight = 0.2
}

code
{
    #include "Lighting"
    #include "Air"
    global vec4 _Time;               // (t / 20, t, 2t, 3t)
    global sampler2D pssrReflectTex = clear;     // planar screen-space reflection; alpha: 0 where nothing was found
    global float _PlaneSSRHeight = -10000;       // height of the water for which it was computed
    global vec4 _ScaledScreenParams;             // size of the scene's image in pixels
}

pass "UniversalForward"
{
    blend SourceAlpha OneMinusSourceAlpha One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec3 world;
        ShadowPlace shadow;
        vec3 depth;
        vec2 flow;                   // metres across and along a stream
    }

    vertex
    {
        void main()
        {
            world = toWorld(vertexPosition);
            shadow = shadowPlace(world);
            depth = vertexColor.rga;
            flow = vertexUv;
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        // Returns an approximate sine, with an error of 0.001. The exact function is slow in software renderers.
        vec2 wave(vec2 angle)
        {
            vec2 turn = angle * 0.15915494;
            turn -= floor(turn + 0.5);
            vec2 bow = turn * (8.0 - 16.0 * abs(turn));
            return bow * (0.775 + 0.225 * abs(bow));
        }

        float wave(float angle)
        {
            return wave(vec2(angle)).x;
        }

        void main()
        {
            vec3 way = world - eyePosition.xyz;
            float distance = length(way);
            way /= distance;
            vec2 at = world.xz;
            float time = _Time.y;
            vec2 bent = at + 1.4 * wave(at.yx * 0.31 + time * 0.23) + 0.5 * wave(at.yx * 0.97 - time * 0.41);
            const float quarter = 1.5707963;
            vec2 slope = wave(bent * 1.3 + time + quarter) + 0.7 * wave(bent.yx * 3.1 - time * 1.6 + quarter);
            slope *= 0.032 / (1.0 + distance * 0.05);
            vec3 normal = normalize(vec3(slope.x, 1.0, slope.y));
            vec3 back = reflect(way, normal);
            back.y = abs(back.y);

            float sun = sunReaches(shadow);
            vec3 light = ambientLight(normal) + _MainLightColor.rgb * (0.6 + 0.4 * sun) * max(_MainLightPosition.y, 0.0);
            vec3 body = mix(_Shallow.rgb, _Deep.rgb, depth.x) * light;

            float clear = smoothstep(0.35, 1.0, back.y / _HillHeight);
            vec3 mirrored = mix(_Hills.rgb * light, skyAt(back.y) + sunHaze(back), clear);
            vec4 shore = textureLod(pssrReflectTex, gl_FragCoord.xy / _ScaledScreenParams.xy + slope * vec2(0.25, 0.7), 0.0);
            mirrored = mix(mirrored, shore.rgb, shore.a * step(abs(world.y - _PlaneSSRHeight), 0.05));
            float facing = 1.0 - max(dot(-way, normal), 0.0);
            float mirror = 0.04 + 0.9 * facing * facing * facing * facing;
            vec3 look = mix(body, mirrored, mirror);

            // Glints of the sun or moon: the less a wave has to tilt to reflect them, the more
            // of it shines. Where a pixel covers several waves, their
            // average is used, to avoid flickering.
            vec3 between = _MainLightPosition.xyz - way;
            vec2 lean = between.xz / max(between.y, 0.01) - slope;
            float path = max(1.0 - 7.0 * dot(lean, lean), 0.0);
            path *= path;
            vec2 broad = wave(at * vec2(1.7, 2.3) + bent.yx);
            vec2 small = wave(at.yx * vec2(9.1, 7.7) + at * vec2(4.3, -5.9) + 2.2 * broad + time * vec2(2.3, -1.9));
            float crest = 0.5 + 0.32 * small.x * small.y + 0.18 * small.x * broad.y;
            float spark = path * (0.15 + 0.75 * smoothstep(0.85 - 0.4 * path, 1.2 - 0.4 * path, crest));
            float blurred = smoothstep(0.12, 0.3, max(length(dFdx(at)), length(dFdy(at))));
            // Shadows count only partly here, since those of distant woods would interrupt the glints.
            look += _MainLightColor.rgb * ((0.3 * sun + 0.7) * mix(spark, 0.35 * path * path, blurred));

            // A bright edge moves slowly along the shore.
            float hem = smoothstep(0.1, 0.02, abs(depth.x - 0.1 - 0.035 * wave(time * 0.8 + dot(at, vec2(0.35, 0.5)))));
            float foam = max(hem * 0.3, depth.y * (0.8 + 0.2 * wave(flow.x * 11.0 + wave(flow.y * 1.3 - time * 7.0)) * wave(flow.x * 5.0 + flow.y * 0.7 - time * 5.0)));
            look = mix(look, vec3(0.85) * light, foam);
            float cover = max(smoothstep(0.0, 0.1, depth.x) * mix(0.62, 1.0, max(depth.x, mirror)), foam);
            color = vec4(withFog(look, world), cover * depth.z);
        }
    }
}
