// Shadows of clouds on the scene, projected along the main light. Applied to the image together with the ambient occlusion that was
// computed before.

include "FullScreen"

code
{
    #include "Places"
    #include "Corners.glsl"

    global sampler2D _CloudTex = black;
    global vec4 _CloudFactor;            // offset by the wind, repetitions per metre
    global float _CloudShadowIntensity;
    global vec4 _ShadowColor;
    global vec4 _MainLightPosition;      // direction to the light
    global sampler2D _AOTex = white;     // ambient occlusion: the fraction of light that is left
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
