// Ground mist: its opacity depends on the depth of the view through it. It drifts, and takes on the colour of the scene's light.

queue 3050
tag RenderType Transparent
tag ReadsDepth Always

properties
{
    color _Color = 0.9 0.92 0.95 0.5
    float _Depth = 6               // metres until it is opaque
    texture _CoverTex = white
    float _Follows                 // 1 for a mesh that follows the hero: it lies over low terrain while the light is low
}

code
{
    #include "Lighting"
    #include "Air"
    #include "Places"
    global vec4 _Time;               // (t / 20, t, 2t, 3t)
    global vec4 _ScaledScreenParams; // size of the scene's image in pixels
    global vec4 _MainPlayerPosition;
    global sampler2D Terrain_HeightMap = black;
}

pass "UniversalForward"
{
    blend SourceAlpha OneMinusSourceAlpha One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec4 look;
        vec4 drift;                  // two positions in the cover texture
        float far;
    }

    vertex
    {
        out float gl_CullDistance[1];

        // Returns the height of the terrain, or that of the lake on it.
        float heightAt(vec2 place)
        {
            float height = textureLod(Terrain_HeightMap, (place + vec2(2.5, 0.5)) / vec2(textureSize(Terrain_HeightMap, 0)), 0.0).r;
            return max(toWorld(vec3(0.0, height, 0.0)).y, 0.0);
        }

        // Moves a vertex above the terrain and returns the density of the mist. Uses smoothed heights, since folds would be visible.
        float follow(inout vec3 world, out vec3 normal)
        {
            const vec2 Around = vec2(3.0, -3.0);
            vec4 heights = vec4(heightAt(world.xz + Around.yy), heightAt(world.xz + Around.xy), heightAt(world.xz + Around.yx), heightAt(world.xz + Around.xx));
            vec2 slope = vec2(heights.y + heights.w - heights.x - heights.z, heights.z + heights.w - heights.x - heights.y) / 12.0;
            normal = normalize(vec3(-slope.x, 1.0, -slope.y));
            world.y = dot(heights, vec4(0.25)) + 0.9;
            float day = max(_MainLightColor.r, _MainLightColor.b) * _MainLightPosition.y;
            // Leaves out the surroundings of a swimming hero, whose head would be hidden.
            float off = distance(world.xz, _MainPlayerPosition.xz), swims = smoothstep(0.0, -0.3, _MainPlayerPosition.y);
            return smoothstep(3.2, 1.0, world.y) * smoothstep(30.0, 16.0, off) * mix(1.0, smoothstep(2.0, 10.0, off), swims) * smoothstep(1.0, 0.5, day);
        }

        void main()
        {
            vec3 world = toWorld(vertexPosition);
            bool follows = _Follows > 0.5;
            vec3 normal = normalToWorld(vertexNormal);
            float share = vertexColor.a;
            if (follows) share = follow(world, normal);
            vec3 light = ambientLight(vec3(0.0, 1.0, 0.0)) + _MainLightColor.rgb * (0.15 + 0.3 * max(_MainLightPosition.y, 0.0));
            far = viewDepth(world);
            light += carriedLight(world, normalize(_PointLightPos.xyz - world)) * 1.5;
            // Fades out at grazing angles, where it would be a white line, and from below, where it would seem to lie on the hills.
            vec3 way = normalize(eyePosition.xyz - world);
            float open = smoothstep(0.03, 0.3, dot(way, normal));
            look = vec4(withFog(_Color.rgb * light, world), _Color.a * share * open * smoothstep(0.6, 5.0, far) * smoothstep(130.0, 50.0, far));
            drift = vec4(world.xz * 0.035 + _Time.y * vec2(0.006, 0.002), world.zx * 0.06 - _Time.y * vec2(0.004, 0.006));
            gl_Position = toClip(world);
            // Culls triangles without any mist.
            gl_CullDistance[0] = look.a - 0.001;
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            float thick = clamp(distanceOf(depthAt(gl_FragCoord.xy / _ScaledScreenParams.xy)) - far, 0.0, 3.0);
            // Soft transition where objects stand in the mist.
            thick *= thick / (thick + 0.6);
            float cover = 0.06 + 0.55 * texture(_CoverTex, drift.xy).r + 0.45 * texture(_CoverTex, drift.zw).r;
            color = vec4(look.rgb, look.a * min(cover, 1.0) * (1.0 - exp(-thick * 3.0 / _Depth)));
        }
    }
}
