// Dark, nearly still water on a floor. A PlanarReflection on the same object renders its reflection.

queue 3000
tag RenderType Transparent

properties
{
    color _Color = 0.05 0.07 0.1 0.55
    texture _CoverTex = white            // the flooded areas, stretched once over the whole surface
}

code
{
    #include "Air"
    #include "Encoding"
    global vec4 _Time;                   // (t / 20, t, 2t, 3t)
    global sampler2D _ReflectTexture = black;
}

pass "UniversalForward"
{
    blend SourceAlpha OneMinusSourceAlpha One OneMinusSourceAlpha
    zwrite off

    varyings
    {
        vec3 world;
        vec4 clip;
        vec2 at;
    }

    vertex
    {
        void main()
        {
            world = toWorld(vertexPosition);
            at = vertexUv;
            clip = toClip(world);
            gl_Position = clip;
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec2 wave = sin(world.zx * 1.9 + _Time.y * 0.8 + 1.6 * sin(world.xz * 0.7 - _Time.y * 0.3));
            vec2 place = clip.xy / clip.w * 0.5 + 0.5 + wave * 0.004;
            vec3 way = normalize(eyePosition.xyz - world);
            float facing = 1.0 - max(way.y, 0.0), mirror = 0.18 + 0.82 * facing * facing * facing;
            vec2 edge = smoothstep(vec2(0.0), vec2(0.12), 0.5 - abs(at - 0.5));
            float cover = smoothstep(0.12, 0.4, texture(_CoverTex, at).r * edge.x * edge.y);
            vec3 seen = texture(_ReflectTexture, place).rgb;
            float shown = mix(_Color.a, 1.0, mirror);
            color = vec4(forTarget(withFog(mix(_Color.rgb, seen, mirror / shown), world)), cover * shown);
        }
    }
}
