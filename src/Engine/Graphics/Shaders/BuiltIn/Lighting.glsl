// The light of the sun with its shadows, of the sky, and of the lamps near an object.

variants _MAIN_LIGHT_SHADOWS _SHADOWS_SOFT SOFT_EDGE _ADDITIONAL_LIGHTS_VERTEX

// Set when one of the lamps shines only one way, or is a second sun. Others need half the numbers.
variants AIMED_LAMPS

// Each shader works its lamps out where that looks right, whatever a pipeline would like best.
#if defined(_ADDITIONAL_LIGHTS_VERTEX) && !defined(_ADDITIONAL_LIGHTS)
#define _ADDITIONAL_LIGHTS
#endif

global vec4 _MainLightPosition;              // towards the light; its place, with w = 1, when it is a lamp
global vec4 _MainLightColor;

// The shadow map holds squares side by side, for ever larger parts of the view. Rows take a place of the world to x and y in the
// finest, from -1 to 1, and to the depth. All look along the light: so there is a scale and an offset from the finest to each other.
// One square before them has rows of its own.
global vec4 _ShadowRows[3];
global vec4 _ShadowOwnRows[3];
global vec4 _ShadowSecond;           // the scale across and along the light, then what is added to x and y
global vec4 _ShadowThird;
global vec2 _ShadowDepths;           // what is added to the depth in both
global float _ShadowFirst;           // the place of the finest in the map
global vec4 _ShadowParams;           // strength, 1 / length of the fade at the end, where that ends
global vec4 _ShadowEdge = 0 0 1 1;   // what pixels need: where the first sample of a soft edge lies, the share of each, 1 / places in the map
global sampler2DShadow _MainLightShadowmapTexture;

global vec4 _AmbientSky;
global vec4 _AmbientEquator;
global vec4 _AmbientGround;

global sampler2D _LightMap = white;

// One more lamp, which somebody carries.
switches POINT_LIGHT_ON
global vec4 _PointLightPos;
global vec4 _PointLightColor;
global float _PointLightAtten;               // 1 / its range

global vec4 _AdditionalLightsPosition[32];
global vec4 _AdditionalLightsColor[32];
global vec4 _AdditionalLightsAttenuation[32];
global vec4 _AdditionalLightsSpotDir[32];

vec3 ambientLight(vec3 normal)
{
    return mix(mix(_AmbientEquator.rgb, _AmbientSky.rgb, clamp(normal.y, 0.0, 1.0)), _AmbientGround.rgb, clamp(-normal.y, 0.0, 1.0));
}

#ifdef VERTEX

// Where a point lies in the finest square and how much is left of shadows at its distance, then where it lies in the one before
// and whether shadows fall on it. All that is even along a surface, so vertices work it out, and pixels only read.
ShadowPlace shadowPlace(vec3 world)
{
    ShadowPlace place = ShadowPlace(0.0);
#ifdef _MAIN_LIGHT_SHADOWS
    vec4 at = vec4(world, 1.0);
    place[0] = vec4(dot(_ShadowRows[0], at), dot(_ShadowRows[1], at), dot(_ShadowRows[2], at), (_ShadowParams.z - viewDepth(world)) * _ShadowParams.y);
    place[1] = vec4(dot(_ShadowOwnRows[0], at), dot(_ShadowOwnRows[1], at), dot(_ShadowOwnRows[2], at), objectNumbers.w == 0u ? 0.0 : _ShadowParams.x);
#endif
    return place;
}

#endif

#ifdef _MAIN_LIGHT_SHADOWS

// The edge of a square stays empty. It begins somewhere before what it is for, and ends somewhere behind that.
bool isInSquare(vec3 at)
{
    return at.z > 0.0 && max(max(abs(at.x), abs(at.y)), at.z) < 0.98;
}

void take(vec4 next, inout vec4 at, inout bool isFound)
{
    bool isIn = isInSquare(next.xyz);
    at = isIn ? next : at;
    isFound = isFound || isIn;
}

#endif

// How much of the sun reaches a place: 0 to 1. Each sample lies between four pixels.
float sunReaches(ShadowPlace place)
{
#ifdef _MAIN_LIGHT_SHADOWS
    // The first square that holds the place shows it best: so the coarsest is asked first. Software renderers take long to read
    // lists for a pixel, and far longer in a loop: each square has values of its own.
    vec4 at = vec4(0.0);
    bool isFound = false;
    vec3 finest = place[0].xyz;
    take(vec4(finest * _ShadowThird.xxy + vec3(_ShadowThird.zw, _ShadowDepths.y), _ShadowFirst + 2.0), at, isFound);
    take(vec4(finest * _ShadowSecond.xxy + vec3(_ShadowSecond.zw, _ShadowDepths.x), _ShadowFirst + 1.0), at, isFound);
    take(vec4(finest, _ShadowFirst), at, isFound);
    take(vec4(place[1].xyz, 0.0), at, isFound);

    at.xy = at.xy * 0.5 + 0.5;
    at.x = (at.x + at.w) * _ShadowEdge.w;
#ifdef VERTEX
    // Between vertices it fades in any case.
    float lit = textureLod(_MainLightShadowmapTexture, at.xyz, 0.0);
#elif defined(SOFT_EDGE)
    float lit = texture(_MainLightShadowmapTexture, at.xyz) * 0.25;
    lit += 0.125 * (textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(-1, 0)) + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(1, 0))
        + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(0, -1)) + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(0, 1)));
    lit += 0.0625 * (textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(-1, -1)) + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(1, -1))
        + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(-1, 1)) + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(1, 1)));
#elif defined(_SHADOWS_SOFT)
    // One, two or four samples lie around the place. Lists, and loops that ask before they begin, would cost a software renderer
    // more than the reading.
    float lit = 0.0, read = 0.0;
    vec2 aside = _ShadowEdge.xy;
    do
    {
        lit += textureLod(_MainLightShadowmapTexture, vec3(at.xy + aside * vec2(_ShadowEdge.w, 1.0), at.z), 0.0) * _ShadowEdge.z;
        aside = _ShadowEdge.z > 0.3 ? -aside : vec2(-aside.y, aside.x);
        read += _ShadowEdge.z;
    }
    while (read < 1.0);
#else
    float lit = texture(_MainLightShadowmapTexture, at.xyz);
#endif
    return isFound ? 1.0 - place[1].w * clamp(place[0].w, 0.0, 1.0) * (1.0 - lit) : 1.0;
#else
    return 1.0;
#endif
}

// What one lamp adds to a surface.
vec3 lampLight(uint number, vec3 world, vec3 normal)
{
#ifdef AIMED_LAMPS
    vec3 way = _AdditionalLightsPosition[number].xyz - world * _AdditionalLightsPosition[number].w;
#else
    vec3 way = _AdditionalLightsPosition[number].xyz - world;
#endif
    float square = max(dot(way, way), 1e-4);
    vec3 direction = way * inversesqrt(square);
    float reach = square * _AdditionalLightsAttenuation[number].x;
    reach = clamp(1.0 - reach * reach, 0.0, 1.0);
    float strength = reach * reach / (1.0 + square * 0.25);
#ifdef AIMED_LAMPS
    vec2 fade = _AdditionalLightsAttenuation[number].zw;
    float cone = clamp(dot(_AdditionalLightsSpotDir[number].xyz, direction) * fade.x + fade.y, 0.0, 1.0);
    strength *= cone * cone;
#endif
    return _AdditionalLightsColor[number].rgb * (strength * max(dot(normal, direction), 0.0));
}

vec3 carriedLight(vec3 world, vec3 normal)
{
    vec3 way = _PointLightPos.xyz - world;
    float square = max(dot(way, way), 1e-4);
    float reach = clamp(1.0 - square * _PointLightAtten * _PointLightAtten, 0.0, 1.0);
    float facing = max(dot(normal, way) * inversesqrt(square), 0.0);
    return POINT_LIGHT_ON ? _PointLightColor.rgb * (reach * reach * facing / (1.0 + square * 0.25)) : vec3(0.0);
}

// All lamps that the object was told of, each a byte of the number.
vec3 lampsLight(uint lamps, vec3 world, vec3 normal)
{
    vec3 light = vec3(0.0);
    for (; lamps != 0xFFFFFFFFu; lamps = (lamps >> 8) | 0xFF000000u) light += lampLight(lamps & 0xFFu, world, normal);
    return light;
}
