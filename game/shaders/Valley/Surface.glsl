// Light for things that wear their colours on their corners. Nearly all of it is worked out there: a pixel only asks for the
// shadow, which keeps the valley fast where no graphics card helps.

#include "Lighting"
#include "Air"

// What scripts make of a scene's light.
global float _DarkWorldScale = 1;                        // the share that is left of it when all but the figures darkens
global vec4 _GlobalAmbientScale = 1 1 1 1;               // of the light from all around
global vec4 _SceneLightSideAmbientColor = 1 1 1 1;       // the same on the side towards the sun, and on the other
global vec4 _SceneDarkSideAmbientColor = 1 1 1 1;

switches _DARKWORLD_ON

// The light from all around on what does not move.
vec3 lightAround(vec3 normal)
{
    float side = clamp(dot(normal, _MainLightPosition.xyz) * 0.5 + 0.5, 0.0, 1.0);
    return ambientLight(normal) * _GlobalAmbientScale.rgb * mix(_SceneDarkSideAmbientColor.rgb, _SceneLightSideAmbientColor.rgb, side);
}

float lightLeft()
{
    return _DARKWORLD_ON ? _DarkWorldScale : 1.0;
}

// Splits the light of a point into what reaches it in any case and what the sun adds, both seen through the air.
void lightPoint(vec3 color, vec3 normal, vec3 world, out vec3 shade, out vec3 sun)
{
    vec3 light = lightAround(normal);
#ifdef _ADDITIONAL_LIGHTS
    light += lampsLight(objectLamps, world, normal);
#endif
    vec4 haze = hazeAt(world);
    shade = mix(color * light, haze.rgb, haze.a) * lightLeft();
    sun = color * _MainLightColor.rgb * (max(dot(normal, _MainLightPosition.xyz), 0.0) * (1.0 - haze.a) * lightLeft());
}
