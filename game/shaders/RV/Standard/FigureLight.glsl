// The light from all around that falls on people. A scene may give them one of their own, to set them off from what is behind them.

#include "Lighting"

global vec4 _CharacterAmbientSky;        // alpha: how far it takes the place of the scene's own, which colours hold already
global vec4 _CharacterAmbientEquator;
global vec4 _CharacterAmbientGround;

vec3 figureLight(vec3 normal)
{
    vec4 own = mix(mix(_CharacterAmbientEquator, _CharacterAmbientSky, clamp(normal.y, 0.0, 1.0)), _CharacterAmbientGround, clamp(-normal.y, 0.0, 1.0));
    return ambientLight(normal) * (1.0 - own.a) + own.rgb;
}
