// The light of the sun with its shadows, of the sky, and of the lamps near an object.

global vec4 _MainLightPosition;              // towards the light; its place, with w = 1, when it is a lamp
global vec4 _MainLightColor;
global vec4 _MainLightShadowParams;          // strength, 1 for soft edges
global mat4 _MainLightWorldToShadow[5];
global vec4 _CascadeShadowSplitSpheres0;
global vec4 _CascadeShadowSplitSpheres1;
global vec4 _CascadeShadowSplitSpheres2;
global vec4 _CascadeShadowSplitSpheres3;
global vec4 _CascadeShadowSplitSphereRadii;  // squared
global vec4 _MainLightShadowmapSize;         // 1 / width, 1 / height, width, height
global sampler2DShadow _MainLightShadowmapTexture;

global vec4 _AmbientSky;
global vec4 _AmbientEquator;
global vec4 _AmbientGround;

global vec4 _AdditionalLightsPosition[32];
global vec4 _AdditionalLightsColor[32];
global vec4 _AdditionalLightsAttenuation[32];
global vec4 _AdditionalLightsSpotDir[32];

vec3 ambientLight(vec3 normal)
{
    return mix(mix(_AmbientEquator.rgb, _AmbientSky.rgb, clamp(normal.y, 0.0, 1.0)), _AmbientGround.rgb, clamp(-normal.y, 0.0, 1.0));
}

// The part of the shadow map that has the point at its finest.
int shadowCascade(vec3 world)
{
    vec3 way0 = world - _CascadeShadowSplitSpheres0.xyz;
    vec3 way1 = world - _CascadeShadowSplitSpheres1.xyz;
    vec3 way2 = world - _CascadeShadowSplitSpheres2.xyz;
    vec3 way3 = world - _CascadeShadowSplitSpheres3.xyz;
    vec4 outside = step(_CascadeShadowSplitSphereRadii, vec4(dot(way0, way0), dot(way1, way1), dot(way2, way2), dot(way3, way3)));
    return int(outside.x + outside.x * outside.y + outside.x * outside.y * outside.z + outside.x * outside.y * outside.z * outside.w);
}

// How much of the sun reaches a point: 0 to 1. Four samples between the pixels make a soft edge.
float sunReaches(vec3 world)
{
    vec3 at = (_MainLightWorldToShadow[shadowCascade(world)] * vec4(world, 1.0)).xyz;
    vec2 pixel = _MainLightShadowmapSize.xy;
    float lit = texture(_MainLightShadowmapTexture, vec3(at.xy + vec2(-0.9, -0.4) * pixel, at.z))
        + texture(_MainLightShadowmapTexture, vec3(at.xy + vec2(0.4, -0.9) * pixel, at.z))
        + texture(_MainLightShadowmapTexture, vec3(at.xy + vec2(0.9, 0.4) * pixel, at.z))
        + texture(_MainLightShadowmapTexture, vec3(at.xy + vec2(-0.4, 0.9) * pixel, at.z));
    return mix(1.0, lit * 0.25, _MainLightShadowParams.x);
}

// What one lamp adds to a surface.
vec3 lampLight(uint number, vec3 world, vec3 normal)
{
    vec4 place = _AdditionalLightsPosition[number];
    vec3 way = place.xyz - world * place.w;
    float square = max(dot(way, way), 1e-4);
    vec3 direction = way * inversesqrt(square);
    vec4 fade = _AdditionalLightsAttenuation[number];
    float reach = square * fade.x;
    reach = clamp(1.0 - reach * reach, 0.0, 1.0);
    float cone = clamp(dot(_AdditionalLightsSpotDir[number].xyz, direction) * fade.z + fade.w, 0.0, 1.0);
    float strength = reach * reach / (1.0 + square * 0.25) * cone * cone;
    return _AdditionalLightsColor[number].rgb * (strength * max(dot(normal, direction), 0.0));
}

// All lamps that the object was told of, each a byte of the number.
vec3 lampsLight(uint lamps, vec3 world, vec3 normal)
{
    vec3 light = vec3(0.0);
    for (; lamps != 0xFFFFFFFFu; lamps = (lamps >> 8) | 0xFF000000u) light += lampLight(lamps & 0xFFu, world, normal);
    return light;
}
