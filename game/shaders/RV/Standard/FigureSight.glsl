// Fades out characters that are between the camera and the hero, or directly at the camera, so that the view is never from inside of a
// creature. Posts and trunks get an opening instead (Valley/Sight.glsl), which would look ugly in a character.

// Compiled only for objects that may be in the way.
variants OPENS_VIEW

global vec4 _HeroSight;

// Whether to discard a pixel. Dithered: fewer pixels are discarded towards the sides, and below the hero's feet.
bool hidesHero(vec4 pixel)
{
#ifndef OPENS_VIEW
    return false;
#else
    if (_HeroSight.w == 0.0) return false;
    float grain = fract(52.9829189 * fract(dot(pixel.xy, vec2(0.06711056, 0.00583715))));
    if (pixel.w > 0.55 + 0.35 * grain) return true;
    // Characters come nearer to the hero than posts do.
    float away = 1.0 / pixel.w, end = 1.0 / _HeroSight.w;
    if (away > end + 0.5) return false;
    vec2 way = (pixel.xy - _HeroSight.xy) * _HeroSight.z;
    return grain < 0.72 * (1.0 - smoothstep(0.65, 1.2, abs(way.x) * away / end)) * smoothstep(-2.2, -1.5, way.y);
#endif
}
