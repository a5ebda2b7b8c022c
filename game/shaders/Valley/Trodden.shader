// The picture of the ways that were walked lately: red, green and blue say where they led, alpha how flat plants still lie there.

cull off
ztest always
zwrite off

properties
{
    texture _SelfTexture = clear
    vector _LocalWindDirection = 0.5 0.5 0.5 0
    float _Rising = 0.01                   // how much they rise at once
}

varyings
{
    vec2 uv;                               // in the whole picture
    vec2 inZone;                           // from -1 to 1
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
