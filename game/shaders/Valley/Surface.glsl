// Per-vertex lighting for objects with vertex colours. A pixel only reads the shadow map, which keeps the valley fast with a software
// renderer.

#include "Lighting"
#include "Air"

// Changes of the scene's light by scripts.
global float _DarkWorldScale = 1;                        // factor of the light while the world is darkened
global vec4 _GlobalAmbientScale = 1 1 1 1;               // factor of the ambient light
global vec4 _SceneLightSideAmbientColor = 1 1 1 1;       // factors on the sides that face the sun and face away from it
global vec4 _SceneDarkSideAmbientColor = 1 1 1 1;

switches _DARKWORLD_ON

// Returns the ambient light on static objects.
vec3 lightAround(vec3 normal)
{
    float side = clamp(dot(normal, _MainLightPosition.xyz) * 0.5 + 0.5, 0.0, 1.0);
    return ambientLight(normal) * _GlobalAmbientScale.rgb * mix(_SceneDarkSideAmbientColor.rgb, _SceneLightSideAmbientColor.rgb, side);
}

float lightLeft()
{
    return _DARKWORLD_ON ? _DarkWorldScale : 1.0;
}

// Computes the light of a vertex, with fog: the part that is independent of shadows, and the sunlight.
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
