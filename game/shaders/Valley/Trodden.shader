// Updates the texture of trampled plants: red, green and blue contain the direction, alpha how flat they still are.

cull off
ztest always
zwrite off

properties
{
    texture _SelfTexture = clear
    vector _LocalWindDirection = 0.5 0.5 0.5 0
    float _Rising = 0.01                   // decrease of alpha per update
}

varyings
{
    vec2 uv;                               // in the whole texture
    vec2 inZone;                           // in the updated area, from -1 to 1
}

vertex
{
    void main()
    {
        vec3 place = toWorld(vertexPosition);
        uv = place.xy * 0.5 + 0.5;
        inZone = vertexPosition.xy * 2.0;
        gl_Position = vec4(place, 1.0);
    }
}

pass "Rise"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            color = texture(_SelfTexture, uv);
            color.a -= _Rising;
        }
    }
}

pass "LieDown"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            vec4 before = texture(_SelfTexture, uv);
            float foot = smoothstep(1.0, 0.3, length(inZone)) * _LocalWindDirection.a;
            color = foot > before.a ? vec4(_LocalWindDirection.rgb, foot) : before;
        }
    }
}
