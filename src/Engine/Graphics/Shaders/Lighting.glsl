// The light of the sun with its shadows, of the sky, and of the lamps near an object.

variants _MAIN_LIGHT_SHADOWS _SHADOWS_SOFT _CHARACTER_SHADOWS _ADDITIONAL_LIGHTS_VERTEX

// Each shader works its lamps out where that looks right, whatever a pipeline would like best.
#if defined(_ADDITIONAL_LIGHTS_VERTEX) && !defined(_ADDITIONAL_LIGHTS)
#define _ADDITIONAL_LIGHTS
#endif

global vec4 _MainLightPosition;              // towards the light; its place, with w = 1, when it is a lamp
global vec4 _MainLightColor;

// The shadow map holds up to three squares side by side, each for a part of the view. All look along the same axes, so
// that a place is turned only once, and each part has but a scale and an offset.
global vec4 _ShadowAxes[3];
global vec4 _ShadowScales[3];
global vec4 _ShadowOffsets[3];
global vec4 _ShadowEnds;             // how far from the eye each part reaches
global vec4 _ShadowParams;           // strength, 1 / length of the fade at the end, where that ends, pixel
global sampler2DShadow _MainLightShadowmapTexture;

// A small map of its own around the hero holds all that throws shadows there, and sharper: the rows take a place on the axes
// above into it.
global vec4 _CharacterShadowRows[3];
global sampler2DShadow _CharacterShadowMap;

global vec4 _AmbientSky;
global vec4 _AmbientEquator;
global vec4 _AmbientGround;

global sampler2D _LightMap = white;

global vec4 _AdditionalLightsPosition[32];
global vec4 _AdditionalLightsColor[32];
global vec4 _AdditionalLightsAttenuation[32];
global vec4 _AdditionalLightsSpotDir[32];

vec3 ambientLight(vec3 normal)
{
    return mix(mix(_AmbientEquator.rgb, _AmbientSky.rgb, clamp(normal.y, 0.0, 1.0)), _AmbientGround.rgb, clamp(-normal.y, 0.0, 1.0));
}

// Where a point of the world lies for the shadow map, and how deep in the view. Even along a surface, so vertices are enough.
vec4 shadowPlace(vec3 world)
{
    vec4 at = vec4(world, 1.0);
    return vec4(dot(_ShadowAxes[0], at), dot(_ShadowAxes[1], at), dot(_ShadowAxes[2], at), viewDepth(world));
}

// How much of the sun reaches a place: 0 to 1. Two samples beside it, each between four pixels, make a soft edge.
float sunReaches(vec4 place)
{
#ifdef _MAIN_LIGHT_SHADOWS
    bool first = place.w < _ShadowEnds.x, second = place.w < _ShadowEnds.y;
    vec3 scale = first ? _ShadowScales[0].xyz : second ? _ShadowScales[1].xyz : _ShadowScales[2].xyz;
    vec3 offset = first ? _ShadowOffsets[0].xyz : second ? _ShadowOffsets[1].xyz : _ShadowOffsets[2].xyz;
    vec3 at = place.xyz * scale + offset;
#ifdef _SHADOWS_SOFT
    vec2 aside = _ShadowParams.w * vec2(0.35 * scale.x / scale.y, 0.75);
    float lit = 0.5 * (texture(_MainLightShadowmapTexture, vec3(at.xy + aside, at.z)) + texture(_MainLightShadowmapTexture, vec3(at.xy - aside, at.z)));
#else
    float lit = texture(_MainLightShadowmapTexture, at);
#endif
#ifdef _CHARACTER_SHADOWS
    vec4 turned = vec4(place.xyz, 1.0);
    vec3 close = vec3(dot(_CharacterShadowRows[0], turned), dot(_CharacterShadowRows[1], turned), dot(_CharacterShadowRows[2], turned));
    // Near the edge of the small map the large one takes over.
    vec3 inside = clamp(10.0 - abs(close - 0.5) * 20.0, 0.0, 1.0);
    lit = mix(lit, texture(_CharacterShadowMap, close), inside.x * inside.y * inside.z);
#endif
    float strength = _ShadowParams.x * clamp((_ShadowParams.z - place.w) * _ShadowParams.y, 0.0, 1.0);
    return 1.0 - strength * (1.0 - lit);
#else
    return 1.0;
#endif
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
