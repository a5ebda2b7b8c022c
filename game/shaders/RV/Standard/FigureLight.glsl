// Lighting of characters. Scenes and scripts can override the scene's light for them, so that they stand out from the background.

#include "Lighting"
#include "Air"
#include "Encoding"

global vec4 _GlobalAmbientScale = 1 1 1 1;               // factor of the ambient light
global vec4 _GlobalCharacterSkyColor = 1 1 1 1;          // factors for characters: from above, from the side, from below
global vec4 _GlobalCharacterEquatorColor = 1 1 1 1;
global vec4 _GlobalCharacterGroundColor = 1 1 1 1;
global vec4 _CharacterLightSideAmbientColor = 1 1 1 1;   // and on the sides that face the light and face away from it
global vec4 _CharacterDarkSideAmbientColor = 1 1 1 1;

global vec4 _CharacterAmbientSky;                        // ambient colours for characters; alpha: how far they replace the scene's ambient light
global vec4 _CharacterAmbientEquator;
global vec4 _CharacterAmbientGround;
global vec4 _AmbientColor;                               // additional ambient light
global float _AmbientIntensity;

global vec4 _CharacterLightDir;                          // direction to the light that replaces the sun for characters; 0 for none
global float _GlobalSpecularScale = 1;
global float _GlobalReflectionScale = 1;
global float _GlobalAOIntensity;                         // additional strength of the baked ambient occlusion

global float _FogFactor = 1;                             // distance from which fog has its full strength,
global float _FogFactor2 = 1;                            // and its strength directly at the camera
global float _GlobalCharacterHeight;                     // height by which characters are raised out of the height fog
global vec4 _CharacterHeightFogColor;                    // a separate fog that rises from the feet
global float _CharacterHeightFogThreshold;
global float _CharacterHeightFogFearther = 0.1;
global float _CharacterHeightFogIntensity;

vec3 towardsLight()
{
    return dot(_CharacterLightDir.xyz, _CharacterLightDir.xyz) > 0.0 ? _CharacterLightDir.xyz : _MainLightPosition.xyz;
}

vec3 lightAround(vec3 normal)
{
    float above = clamp(normal.y, 0.0, 1.0), below = clamp(-normal.y, 0.0, 1.0);
    vec3 share = mix(mix(_GlobalCharacterEquatorColor.rgb, _GlobalCharacterSkyColor.rgb, above), _GlobalCharacterGroundColor.rgb, below);
    vec4 own = mix(mix(_CharacterAmbientEquator, _CharacterAmbientSky, above), _CharacterAmbientGround, below);
    float side = clamp(dot(normal, towardsLight()) * 0.5 + 0.5, 0.0, 1.0);
    share *= _GlobalAmbientScale.rgb * mix(_CharacterDarkSideAmbientColor.rgb, _CharacterLightSideAmbientColor.rgb, side);
    return (ambientLight(normal) * (1.0 - own.a) + own.rgb) * share + _AmbientColor.rgb * _AmbientIntensity;
}

// Returns the fog colour to add in front of a character, and in alpha how much of the character remains visible.
vec4 airBefore(vec3 world)
{
    vec4 haze = hazeAt(world + vec3(0.0, _GlobalCharacterHeight, 0.0));
    haze.a *= mix(_FogFactor2, 1.0, clamp(distance(world, eyePosition.xyz) / max(_FogFactor, 1e-3), 0.0, 1.0));
    float rising = _CharacterHeightFogIntensity * (1.0 - clamp((world.y - _CharacterHeightFogThreshold) / max(_CharacterHeightFogFearther, 1e-3), 0.0, 1.0));
    return vec4(mix(haze.rgb * haze.a, _CharacterHeightFogColor.rgb, rising), (1.0 - haze.a) * (1.0 - rising));
}
