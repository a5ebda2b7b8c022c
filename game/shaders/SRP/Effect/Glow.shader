// All that glows in fights. One sheet holds its pictures, whose red says where the light has its heart.
// It fades out in fog, and never takes on the fog's colour.

queue 3100
tag RenderType Transparent

properties
{
    texture _MainTex = white
    instanced vector _MainTex_ST = 1 1 0 0
    instanced color _TintColor = 1 1 1 1
    instanced color _AddTexColor = 1 0.824 0.478 1     // the heart's colour: whose it is
    instanced vector _BillboardData = 1 1 1 0          // size, and roll in radians, of what turns to the eye
    float _Facing = 0                                  // 1 turns to the eye
    float _Brightness = 2
    float _Cover = 0.35                                // how much of what lies behind it hides, so that it also shows by day
}

code
{
    #include "Air"
}

pass "UniversalForward"
{
    blend One OneMinusSourceAlpha
    zwrite off
    cull off

    varyings
    {
        vec2 uv;
        vec4 tint;
        vec3 heart;
    }

    vertex
    {
        vec3 place()
        {
            if (_Facing < 0.5) return toWorld(vertexPosition);
            float cosine = cos(_BillboardData.w), sine = sin(_BillboardData.w);
            vec2 corner = mat2(cosine, sine, -sine, cosine) * (vertexPosition.xy * _BillboardData.xy);
            vec3 right = vec3(viewMatrix[0].x, viewMatrix[1].x, viewMatrix[2].x);
            vec3 up = vec3(viewMatrix[0].y, viewMatrix[1].y, viewMatrix[2].y);
            return toWorld(vec3(0.0)) + right * corner.x + up * corner.y;
        }

        void main()
        {
            vec3 world = place();
            float seen = (1.0 - hazeAt(world).a) * _Brightness;
            vec4 light = vertexLight() * _TintColor;
            uv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
            tint = vec4(light.rgb * seen, light.a);
            heart = _AddTexColor.rgb * (seen * 1.6);
            gl_Position = toClip(world);
            if (_Facing < 0.5) return;

            // It counts as half its size nearer than it is: a body that it breaks out of doesn't hide it.
            vec4 nearer = toClip(world + normalize(eyePosition.xyz - world) * (0.5 * _BillboardData.x));
            if (nearer.w > 0.1) gl_Position.z = nearer.z / nearer.w * gl_Position.w;
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec4 texel = texture(_MainTex, uv);
            float there = texel.a * tint.a;
            color = vec4(mix(tint.rgb, heart, texel.r) * there, there * _Cover);
        }
    }
}
