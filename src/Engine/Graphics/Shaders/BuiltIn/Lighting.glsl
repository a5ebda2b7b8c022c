// Lighting: the main light (sun) with its shadows, ambient light, and additional lights near the object.

variants _MAIN_LIGHT_SHADOWS _SHADOWS_SOFT SOFT_EDGE _ADDITIONAL_LIGHTS_VERTEX

// For spot lights and additional directional lights. Point lights alone need only half of the values.
variants AIMED_LAMPS

// Whether additional lights are computed per vertex or per pixel is decided by each shader, not by the pipeline.
#if defined(_ADDITIONAL_LIGHTS_VERTEX) && !defined(_ADDITIONAL_LIGHTS)
#define _ADDITIONAL_LIGHTS
#endif

global vec4 _MainLightPosition;              // direction to the light; for a point light its position, with w = 1
global vec4 _MainLightColor;

// The shadow map contains the cascades side by side, each for a larger part of the view. Three rows transform a world position to the
// finest cascade: x and y from -1 to 1, and the depth. All cascades have the same direction, so the others need only a scale and an
// offset from the finest. Before them is an independent shadow map with its own rows, for the hero.
global vec4 _ShadowRows[3];
global vec4 _ShadowOwnRows[3];
global vec4 _ShadowSecond;           // second cascade: scale across and along the light, then offset in x and y
global vec4 _ShadowThird;
global vec2 _ShadowDepths;           // depth offset of the second and third cascade
global float _ShadowFirst;           // index of the finest cascade in the map
global vec4 _ShadowParams;           // strength, 1 / length of the fade-out, distance at which shadows end
global vec4 _ShadowEdge = 0 0 1 1;   // soft edges: offset of the first sample, weight of each; 1 / number of shadow maps side by side
global sampler2DShadow _MainLightShadowmapTexture;

global vec4 _AmbientSky;
global vec4 _AmbientEquator;
global vec4 _AmbientGround;

global sampler2D _LightMap = white;

// An additional point light, like a lantern that the hero carries.
switches POINT_LIGHT_ON
global vec4 _PointLightPos;
global vec4 _PointLightColor;
global float _PointLightAtten;               // 1 / range

global vec4 _AdditionalLightsPosition[32];
global vec4 _AdditionalLightsColor[32];
global vec4 _AdditionalLightsAttenuation[32];
global vec4 _AdditionalLightsSpotDir[32];

vec3 ambientLight(vec3 normal)
{
    return mix(mix(_AmbientEquator.rgb, _AmbientSky.rgb, clamp(normal.y, 0.0, 1.0)), _AmbientGround.rgb, clamp(-normal.y, 0.0, 1.0));
}

#ifdef VERTEX

// Returns the shadow coordinates: position in the finest cascade and the fade-out by distance, then position in the hero's shadow map
// and the shadow strength. All are linear along a surface, so the vertex shader computes them.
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

// Whether shadow coordinates lie within a shadow map. Its border is excluded, since it stays empty.
bool isInSquare(vec3 at)
{
    return at.z > 0.0 && max(max(abs(at.x), abs(at.y)), at.z) < 0.98;
}

// Replaces the shadow coordinates by the next ones, if these lie within their shadow map. w: index of the map.
void take(vec4 next, inout vec4 at, inout bool isFound)
{
    bool isIn = isInSquare(next.xyz);
    at = isIn ? next : at;
    isFound = isFound || isIn;
}

#endif

// Returns the fraction of the sunlight that reaches a point, 0 to 1. Each sample is interpolated between four texels.
float sunReaches(ShadowPlace place)
{
#ifdef _MAIN_LIGHT_SHADOWS
    // The first shadow map that contains the point is the finest, so they are tested from the coarsest on. Arrays and loops are slow in
    // software renderers, so each cascade has its own variables.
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
    // Soft edges aren't needed, since the result is interpolated between vertices.
    float lit = textureLod(_MainLightShadowmapTexture, at.xyz, 0.0);
#elif defined(SOFT_EDGE)
    float lit = texture(_MainLightShadowmapTexture, at.xyz) * 0.25;
    lit += 0.125 * (textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(-1, 0)) + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(1, 0))
        + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(0, -1)) + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(0, 1)));
    lit += 0.0625 * (textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(-1, -1)) + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(1, -1))
        + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(-1, 1)) + textureOffset(_MainLightShadowmapTexture, at.xyz, ivec2(1, 1)));
#elif defined(_SHADOWS_SOFT)
    // One, two or four samples around the point. Arrays, and loops that test their condition first, would cost a software renderer
    // more than the samples.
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

// Returns the light that an additional light adds to a surface.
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

// Returns the light of the carried lantern on a surface.
vec3 carriedLight(vec3 world, vec3 normal)
{
    vec3 way = _PointLightPos.xyz - world;
    float square = max(dot(way, way), 1e-4);
    float reach = clamp(1.0 - square * _PointLightAtten * _PointLightAtten, 0.0, 1.0);
    float facing = max(dot(normal, way) * inversesqrt(square), 0.0);
    return POINT_LIGHT_ON ? _PointLightColor.rgb * (reach * reach * facing / (1.0 + square * 0.25)) : vec3(0.0);
}

// Returns the light of all additional lights that affect the object. Their indices are the bytes of the number.
vec3 lampsLight(uint lamps, vec3 world, vec3 normal)
{
    vec3 light = vec3(0.0);
    for (; lamps != 0xFFFFFFFFu; lamps = (lamps >> 8) | 0xFF000000u) light += lampLight(lamps & 0xFFu, world, normal);
    return light;
}
