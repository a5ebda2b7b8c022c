// Fog: distance fog in the colours of the sky behind it, and height fog.

variants FOG_LINEAR FOG_DENSE

global vec4 _FogParams;          // linear fog: scale, offset and curvature; dense fog: factors of the distance and its square
global vec4 _GlobalHeightFogParams;      // z, w: scale and offset that map a height to 0 where the fog is densest and 1 where it ends
global vec4 _GlobalHeightFogColor;       // alpha: its maximum density
global vec4 _SceneHightFogColor;         // a separate fog below a height, for scenes that set it
global float _SceneHeightFogThreshold;
global float _SceneHeightFogFearther = 0.1;
global float _SceneHeightFogIntensity;
global vec4 _SkyTop;
global vec4 _SkyHorizon;
global vec4 _SkyGround;
global vec4 _SunDirection;       // towards the sun
global vec4 _SunColor;

// Returns the glow of the haze around the sun, to add to the colour in a direction.
vec3 sunHaze(vec3 direction)
{
    float towards = max(dot(direction, _SunDirection.xyz), 0.0);
    towards *= towards;
    towards *= towards;
    return _SunColor.rgb * (0.06 * towards + 0.16 * towards * towards * towards);
}

// Returns the sky colour without the sun: pale at the horizon (height 0), deep straight above (1).
vec3 skyAt(float height)
{
    float low = 1.0 - clamp(height, 0.0, 1.0);
    low *= low;
    low *= low;
    return mix(_SkyTop.rgb, _SkyHorizon.rgb, low);
}

// Returns the density of the distance fog: 0 for clear air, 1 for opaque fog.
float fogAt(float distance)
{
#ifdef FOG_LINEAR
    float way = clamp(distance * _FogParams.x + _FogParams.y, 0.0, 1.0);
    return way / (1.0 + _FogParams.z * (1.0 - way));
#else
    return 1.0 - exp2(distance * (_FogParams.x + distance * _FogParams.y));
#endif
}

// Returns the colour of the fog between the camera and a point, and in alpha its opacity. Height fog lies in valleys, and gets denser with
// the distance.
vec4 hazeAt(vec3 world)
{
#if defined(FOG_LINEAR) || defined(FOG_DENSE)
    vec3 way = world - eyePosition.xyz;
    float distance = length(way);
    vec3 direction = way / max(distance, 1e-4);
    float low = 1.0 - clamp(world.y * _GlobalHeightFogParams.z + _GlobalHeightFogParams.w, 0.0, 1.0);
    float mist = _GlobalHeightFogColor.a * low * low * smoothstep(45.0, 190.0, distance);
    float hidden = 1.0 - (1.0 - fogAt(distance)) * (1.0 - mist);
    vec3 haze = mix(skyAt(direction.y), _GlobalHeightFogColor.rgb, mist / max(hidden, 1e-4)) + sunHaze(direction);
    float rising = _SceneHeightFogIntensity * clamp((_SceneHeightFogThreshold - world.y) / max(_SceneHeightFogFearther, 1e-3), 0.0, 1.0);
    return vec4(mix(haze, _SceneHightFogColor.rgb, rising), hidden + rising * (1.0 - hidden));
#else
    return vec4(0.0);
#endif
}

vec3 withFog(vec3 color, vec3 world)
{
    vec4 haze = hazeAt(world);
    return mix(color, haze.rgb, haze.a);
}
