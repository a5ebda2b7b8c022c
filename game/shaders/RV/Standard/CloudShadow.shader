// Clouds throw their shadows on whatever stands below them, as the light falls. Then the picture takes them on, with the dark corners
// that were found before.

include "FullScreen"

code
{
    #include "Places"
    #include "Corners.glsl"

    global sampler2D _CloudTex = black;
    global vec4 _CloudFactor;            // how far they have come, how often they repeat in a metre
    global float _CloudShadowIntensity;
    global vec4 _ShadowColor;
    global vec4 _MainLightPosition;      // towards the light
    global sampler2D _AOTex = white;     // what corners leave of the light
}

pass "Shadow"
{
    fragment
    {
        out vec4 color;

        void main()
        {
            float depth = depthAt(uv);
            vec3 place = placeAt(uv, depth);
            vec2 under = place.xz - place.y * _MainLightPosition.xz / max(_MainLightPosition.y, 0.15);
            float cloud = textureLod(_CloudTex, under * _CloudFactor.zw + _CloudFactor.xy, 0.0).r;
            float shadow = depth < 1.0 ? cloud * _CloudShadowIntensity : 0.0;
            color = vec4(mix(vec3(1.0), _ShadowColor.rgb, shadow) * leftInCorner(texture(_AOTex, uv).r), 1.0);
        }
    }
}

pass "Composite"
{
    blend TargetColor Zero

    fragment
    {
        out vec4 color;

        void main()
        {
            color = texture(_BlitTex, uv);
        }
    }
}
