// A layer of the sky, such as clouds. Its textures contain only shapes: the colour is that of the sky, or the layer shines at night.

queue 2610
tag RenderType Transparent

properties
{
    texture _SkyTex = black
    vector _SkyParams = 0.125 0 0.5 0.5          // height and start of its strip in the texture; start and height of the layer in the sky
    texture _SkyTex2 = black                     // the next texture, for a cross-fade
    vector _SkyParams2 = 0.125 0 0.5 0.5
    float _Blend = 0                             // progress of the cross-fade
    color _Color = 1 1 1 1
    float _Shines = 0                            // 1 for stars and the like, which shine at night
}

code
{
    #include "Air"
    #include "Night.glsl"
    global vec4 _AmbientSky;
}

pass "UniversalForward"
{
    switches _SKYBLEND_ON
    blend One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec3 light;
        vec2 at;
        float cover;
    }

    vertex
    {
        void main()
        {
            vec3 way = normalize(directionToWorld(vertexPosition));
            float dark = night();
            vec3 lit = (_AmbientSky.rgb * 0.7 + _SunColor.rgb * 0.35) * mix(1.0, 0.2, dark) + sunHaze(way) * 1.5;
            light = _Color.rgb * mix(mix(lit, skyAt(way.y), 0.3), vec3(dark), _Shines);
            cover = _Color.a * smoothstep(0.0, 0.12, way.y);
            at = vertexUv;
            gl_Position = toClip(eyePosition.xyz + way * 100.0);
            gl_Position.z = gl_Position.w * 0.999999;
            if (_Shines * (1.0 - dark) > 0.99) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
        }
    }

    fragment
    {
        out vec4 color;

        float shape(sampler2D picture, vec4 place)
        {
            float up = (at.y - place.z) / place.w;
            return texture(picture, vec2(at.x, place.y + clamp(up, 0.02, 0.98) * place.x)).r * step(0.0, up);
        }

        void main()
        {
            float there = shape(_SkyTex, _SkyParams);
            if (_SKYBLEND_ON) there = mix(there, shape(_SkyTex2, _SkyParams2), _Blend);
            there *= cover;
            color = vec4(light * there, there * (1.0 - _Shines));
        }
    }
}
