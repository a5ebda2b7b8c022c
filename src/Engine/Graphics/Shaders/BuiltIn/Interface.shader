// Draws a batch of the interface: images, glyphs and boxes, with up to eight textures.

queue 3000
blend sourcealpha oneminussourcealpha one oneminussourcealpha
cull off
ztest _ZTest
zwrite off
colormask _ColorMask
stencil reference _Stencil test always write _StencilWriteMask pass _StencilPass

properties
{
    float _ZTest = 8
    float _ColorMask = 15
    float _Stencil = 0
    float _StencilWriteMask = 0
    float _StencilPass = 0
    texture _Texture0 = white
    texture _Texture1 = white
    texture _Texture2 = white
    texture _Texture3 = white
    texture _Texture4 = white
    texture _Texture5 = white
    texture _Texture6 = white
    texture _Texture7 = white
}

code
{
    global float _LinearTarget;      // 1 while the target stores linear light
    #ifdef BEHIND_WALLS
    #include "Places"
    global vec4 _ScreenParams;       // size of the target in pixels
    #endif
}

pass "UniversalForward"
{
    variants MANY_TEXTURES NO_PICTURES NO_BOXES
    variants ONLY_PICTURE ONLY_BOX   // for large elements, which fill many pixels
    variants BEHIND_WALLS            // tests against the depth texture, for targets without a depth buffer

    varyings
    {
        vec2 place;
        vec4 tint;
        vec2 uv;
        flat vec4 shape;             // of a box: half its size, corner radius; w: width of its outline, negative for the softness of its shadow
        flat vec4 clip;              // clip rectangle: minimum, maximum
        flat ivec2 reading;          // 0 image, 1 glyph, 2 box; slot of the texture
    }

    vertex
    {
        void main()
        {
            place = vertexPosition.xy;
            tint = vertexColor;
            uv = vertexUv;
            shape = vertexTangent;
            clip = vec4(vertexUv1, vertexUv2);
            reading = ivec2(vertexNormal.xy);
            gl_Position = toClip(toWorld(vertexPosition));
        }
    }

    fragment
    {
        out vec4 color;

        // With a software renderer every texture access in the code costs time, even if it isn't executed. So there is a variant for few textures.
        vec4 readTexture(int slot, vec2 at)
        {
            vec4 first = texture(_Texture0, at), second = texture(_Texture1, at);
            #ifdef MANY_TEXTURES
            vec2 across = dFdx(at), up = dFdy(at);
            switch (slot)
            {
                case 2: return textureGrad(_Texture2, at, across, up);
                case 3: return textureGrad(_Texture3, at, across, up);
                case 4: return textureGrad(_Texture4, at, across, up);
                case 5: return textureGrad(_Texture5, at, across, up);
                case 6: return textureGrad(_Texture6, at, across, up);
                case 7: return textureGrad(_Texture7, at, across, up);
            }
            #endif
            return slot < 0 ? vec4(1.0) : slot == 0 ? first : second;
        }

        vec3 encode(vec3 light)
        {
            return mix(light * 12.92, 1.055 * pow(max(light, vec3(0.0)), vec3(1.0 / 2.4)) - 0.055, step(0.0031308, light));
        }

        // Returns the coverage of a pixel by a box with rounded corners, by its outline, or by its shadow.
        float coverBox(vec2 way, float pixel)
        {
            vec2 beyond = abs(way) - shape.xy + shape.z;
            float edge = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - shape.z;
            if (shape.w < 0.0)
            {
                float fade = clamp(0.5 + edge / (2.0 * shape.w), 0.0, 1.0);
                return fade * fade * (3.0 - 2.0 * fade);
            }

            float inside = clamp(0.5 - edge / pixel, 0.0, 1.0);
            return shape.w == 0.0 ? inside : inside - clamp(0.5 - (edge + shape.w) / pixel, 0.0, 1.0);
        }

        void main()
        {
            // In a batch without images, the only texture is the glyph atlas.
            #if defined(ONLY_PICTURE)
            vec4 texel = texture(_Texture0, uv);
            #elif defined(ONLY_BOX)
            #elif defined(NO_PICTURES)
            float glyph = texture(_Texture0, uv).r;
            #else
            vec4 texel = readTexture(reading.y, uv);
            float glyph = texel.r;
            #endif
            vec2 across = dFdx(uv), up = dFdy(uv);
            if (any(lessThan(place, clip.xy)) || any(greaterThan(place, clip.zw))) discard;
            #ifdef BEHIND_WALLS
            if (_ZTest < 8.0 && gl_FragCoord.z > depthAt(gl_FragCoord.xy / _ScreenParams.xy)) discard;
            #endif

            color = tint;
            #if defined(ONLY_PICTURE)
            color *= vec4(encode(texel.rgb), texel.a);
            #elif defined(ONLY_BOX)
            color.a *= coverBox(uv, max(length(vec2(across.x, up.x)), length(vec2(across.y, up.y))));
            #elif defined(NO_BOXES)
            color.a *= glyph;
            #else
            #ifndef NO_PICTURES
            if (reading.x == 0) color *= vec4(encode(texel.rgb), texel.a);
            else
            #endif
            if (reading.x == 1) color.a *= glyph;
            else color.a *= coverBox(uv, max(length(vec2(across.x, up.x)), length(vec2(across.y, up.y))));
            #endif

            if (_LinearTarget > 0.5) color.rgb = decode(color.rgb);
        }
    }
}
