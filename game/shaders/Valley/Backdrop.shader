// The background of a panel that shows a model, in place of the sky: up to three layered images.

cull off
zwrite off
ztest lessequal

properties
{
    texture _MainTex = black      // its scale defines the visible part
    texture _SecTex = clear
    texture _ThrTex = clear
}

pass "Sky"
{
    varyings
    {
        vec2 at;
    }

    vertex
    {
        void main()
        {
            gl_Position = vec4(vertexPosition.xy, 1.0, 1.0);
            at = vertexPosition.xy * 0.5 + 0.5;
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec3 seen = texture(_MainTex, (at - 0.5) * _MainTex_ST.xy + 0.5).rgb;
            vec4 second = texture(_SecTex, at), third = texture(_ThrTex, at);
            color = vec4(mix(mix(seen, second.rgb, second.a), third.rgb, third.a), 1.0);
        }
    }
}
