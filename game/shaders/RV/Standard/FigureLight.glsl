// The light on figures. A scene and its scripts may give them some of their own, so that they stand out from what is behind them.

#include "Lighting"
#include "Air"
#include "Encoding"

global vec4 _GlobalAmbientScale = 1 1 1 1;               // of the light from all around
global vec4 _GlobalCharacterSkyColor = 1 1 1 1;          // the same for figures: from above, from the side, from below
global vec4 _GlobalCharacterEquatorColor = 1 1 1 1;
global vec4 _GlobalCharacterGroundColor = 1 1 1 1;
global vec4 _CharacterLightSideAmbientColor = 1 1 1 1;   // and on the side towards the light, and on the other
global vec4 _CharacterDarkSideAmbientColor = 1 1 1 1;

global vec4 _CharacterAmbientSky;                        // alpha: how far it takes the place of the scene's own, which colours hold already
global vec4 _CharacterAmbientEquator;
global vec4 _CharacterAmbientGround;
global vec4 _AmbientColor;                               // added to it
global float _AmbientIntensity;

global vec4 _CharacterLightDir;                          // towards the light that figures have instead of the sun's; 0 without
global float _GlobalSpecularScale = 1;
global float _GlobalReflectionScale = 1;
global float _GlobalAOIntensity;                         // how much darker folds are than they were painted

global float _FogFactor = 1;                             // so far from the eye fog has its full strength,
global float _FogFactor2 = 1;                            // and this share of it right before the eye
global float _GlobalCharacterHeight;                     // how far they stand out of the mist in the hollows
global vec4 _CharacterHeightFogColor;                    // rises from their feet, from full to none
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

// What the air adds before a figure, and how much of the figure it leaves.
vec4 airBefore(vec3 world)
{
    vec4 haze = hazeAt(world + vec3(0.0, _GlobalCharacterHeight, 0.0));
    haze.a *= mix(_FogFactor2, 1.0, clamp(distance(world, eyePosition.xyz) / max(_FogFactor, 1e-3), 0.0, 1.0));
    float rising = _CharacterHeightFogIntensity * (1.0 - clamp((world.y - _CharacterHeightFogThreshold) / max(_CharacterHeightFogFearther, 1e-3), 0.0, 1.0));
    return vec4(mix(haze.rgb * haze.a, _CharacterHeightFogColor.rgb, rising), (1.0 - haze.a) * (1.0 - rising));
}
