// Light for things that wear their colours on their corners. Nearly all of it is worked out there: a pixel only asks for the
// shadow, which keeps the valley fast where no graphics card helps.

#include "Lighting"
#include "Air"

// Splits the light of a point into what reaches it in any case and what the sun adds, both seen through the air.
void lightPoint(vec3 color, vec3 normal, vec3 world, out vec3 shade, out vec3 sun)
{
    vec3 light = ambientLight(normal);
#ifdef _ADDITIONAL_LIGHTS
    light += lampsLight(objectLights[objectNumber], world, normal);
#endif
    shade = color * light;
    sun = color * _MainLightColor.rgb * max(dot(normal, _MainLightPosition.xyz), 0.0);

#if defined(FOG_LINEAR) || defined(FOG_DENSE)
    vec3 way = world - eyePosition.xyz;
    float distance = length(way);
    vec3 direction = way / max(distance, 1e-4);
    // Mist gathers in the hollows, and thickens with the distance.
    float mist = 0.15 * exp2(-max(world.y, 0.0) * 0.16) * smoothstep(45.0, 190.0, distance);
    float fog = 1.0 - (1.0 - fogAt(distance)) * (1.0 - mist);
    shade = mix(shade, skyAt(direction.y) + sunHaze(direction), fog);
    sun *= 1.0 - fog;
#endif
}
