// Light for things that wear their colours on their corners. Nearly all of it is worked out there: a pixel only asks for the
// shadow, which keeps the valley fast where no graphics card helps.

#include "Lighting"
#include "Air"

global vec4 _GlobalHeightFogParams;      // z, w: what takes a height to 0 where the fog is thickest and 1 where it ends
global vec4 _GlobalHeightFogColor;       // alpha: how thick it gets

// The colour of the air before a place, and how much of the place it hides. Mist lies in the hollows, and thickens with the distance.
vec4 hazeAt(vec3 world)
{
#if defined(FOG_LINEAR) || defined(FOG_DENSE)
    vec3 way = world - eyePosition.xyz;
    float distance = length(way);
    vec3 direction = way / max(distance, 1e-4);
    float low = 1.0 - clamp(world.y * _GlobalHeightFogParams.z + _GlobalHeightFogParams.w, 0.0, 1.0);
    float mist = _GlobalHeightFogColor.a * low * low * smoothstep(45.0, 190.0, distance);
    float hidden = 1.0 - (1.0 - fogAt(distance)) * (1.0 - mist);
    return vec4(mix(skyAt(direction.y), _GlobalHeightFogColor.rgb, mist / max(hidden, 1e-4)) + sunHaze(direction), hidden);
#else
    return vec4(0.0);
#endif
}

// Splits the light of a point into what reaches it in any case and what the sun adds, both seen through the air.
void lightPoint(vec3 color, vec3 normal, vec3 world, out vec3 shade, out vec3 sun)
{
    vec3 light = ambientLight(normal);
#ifdef _ADDITIONAL_LIGHTS
    light += lampsLight(objectLights[objectNumber], world, normal);
#endif
    vec4 haze = hazeAt(world);
    shade = mix(color * light, haze.rgb, haze.a);
    sun = color * _MainLightColor.rgb * (max(dot(normal, _MainLightPosition.xyz), 0.0) * (1.0 - haze.a));
}
