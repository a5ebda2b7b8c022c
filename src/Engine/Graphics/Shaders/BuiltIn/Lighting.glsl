// The light of the sun with its shadows, of the sky, and of the lamps near an object.

variants _MAIN_LIGHT_SHADOWS _SHADOWS_SOFT _ADDITIONAL_LIGHTS_VERTEX

// Each shader works its lamps out where that looks right, whatever a pipeline would like best.
#if defined(_ADDITIONAL_LIGHTS_VERTEX) && !defined(_ADDITIONAL_LIGHTS)
#define _ADDITIONAL_LIGHTS
#endif

global vec4 _MainLightPosition;              // towards the light; its place, with w = 1, when it is a lamp
global vec4 _MainLightColor;

// The shadow map holds three squares side by side, for ever larger parts of the view. For each, three rows take a place to x
// and y in the square, from -1 to 1, and to the depth in it.
global vec4 _ShadowRows[9];
global vec4 _ShadowParams;           // strength, 1 / length of the fade at the end, where that ends, pixel
global sampler2DShadow _MainLightShadowmapTexture;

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

#ifdef VERTEX

// Where a point lies in each square, then how much is left of shadows at its distance, and their strength. All that is even
// along a surface, so vertices work it out, and pixels only read.
mat4x3 shadowPlace(vec3 world)
{
    mat4x3 place = mat4x3(0.0);
#ifdef _MAIN_LIGHT_SHADOWS
    vec4 at = vec4(world, 1.0);
    for (int i = 0; i < 3; i++) place[i] = vec3(dot(_ShadowRows[3 * i], at), dot(_ShadowRows[3 * i + 1], at), dot(_ShadowRows[3 * i + 2], at));
#ifdef _SHADOWS_SOFT
    // The second sample lies above and to the right of the first: their middle is the place.
    for (int i = 0; i < 3; i++) place[i].xy -= _ShadowParams.w;
#endif
    place[3].x = (_ShadowParams.z - viewDepth(world)) * _ShadowParams.y;
    place[3].y = objectNumbers.w == 0u ? 0.0 : _ShadowParams.x;
#endif
    return place;
}

#endif

// How much of the sun reaches a place: 0 to 1. Two samples, each between four pixels, make a soft edge.
float sunReaches(mat4x3 place)
{
#ifdef _MAIN_LIGHT_SHADOWS
    // The first square that holds the place shows it best. Its edge stays empty, and it ends somewhere behind what it is for.
    const float inside = 0.98;
    bool first = max(max(abs(place[0].x), abs(place[0].y)), place[0].z) < inside;
    bool second = max(max(abs(place[1].x), abs(place[1].y)), place[1].z) < inside;
    vec3 at = first ? place[0] : second ? place[1] : place[2];
    at.xy = at.xy * vec2(1.0 / 6.0, 0.5) + vec2(first ? 1.0 / 6.0 : second ? 0.5 : 5.0 / 6.0, 0.5);
    float lit = texture(_MainLightShadowmapTexture, at);
#ifdef _SHADOWS_SOFT
    lit = 0.5 * (lit + textureOffset(_MainLightShadowmapTexture, at, ivec2(1, 1)));
#endif
    return 1.0 - place[3].y * clamp(place[3].x, 0.0, 1.0) * (1.0 - lit);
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
