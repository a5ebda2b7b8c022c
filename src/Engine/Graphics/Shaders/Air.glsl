// The air between the eye and what it sees: fog that takes on the colours of the sky behind it.

global vec4 _FogColor;
global vec4 _FogParams;          // mode, density or 1 / (end - start), end / (end - start)
global vec4 _SkyTop;
global vec4 _SkyHorizon;
global vec4 _SkyGround;
global vec4 _SunDirection;       // towards the sun
global vec4 _SunColor;

// How bright the air is towards the sun: a wide warm veil.
vec3 sunHaze(vec3 direction)
{
    float towards = max(dot(direction, _SunDirection.xyz), 0.0);
    towards *= towards;
    towards *= towards;
    return _SunColor.rgb * (0.06 * towards + 0.16 * towards * towards * towards);
}

// 0 for clear air, 1 where nothing shows through.
float fogAt(float distance)
{
    float linearFog = 1.0 - clamp(_FogParams.z - distance * _FogParams.y, 0.0, 1.0);
    float depth = distance * _FogParams.y;
    float denseFog = 1.0 - exp2(-depth * (_FogParams.x == 3.0 ? depth : 1.0) * 1.442695);
    return _FogParams.x == 0.0 ? 0.0 : _FogParams.x == 1.0 ? linearFog : denseFog;
}

vec3 withFog(vec3 color, vec3 world)
{
    vec3 way = world - eyePosition.xyz;
    float distance = length(way);
    vec3 direction = way / max(distance, 1e-4);
    return mix(color, _FogColor.rgb + sunHaze(direction), fogAt(distance));
}
