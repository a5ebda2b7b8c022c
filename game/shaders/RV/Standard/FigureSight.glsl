// Whoever stands between the eye and the hero is seen through, and whoever is right before the eye isn't seen at all, so that nobody
// looks out of a creature. Posts and trunks have a hole there (Valley/Sight.glsl); a figure with a hole would be no pretty sight.

// Only who may be in the way has the code for it.
variants OPENS_VIEW

global vec4 _HeroSight;

// Whether a pixel is left out. Towards the sides, and below the hero's feet, fewer and fewer are.
bool hidesHero(vec4 pixel)
{
#ifndef OPENS_VIEW
    return false;
#else
    if (_HeroSight.w == 0.0) return false;
    float grain = fract(52.9829189 * fract(dot(pixel.xy, vec2(0.06711056, 0.00583715))));
    if (pixel.w > 0.55 + 0.35 * grain) return true;
    // Figures come nearer to him than posts do.
    float away = 1.0 / pixel.w, end = 1.0 / _HeroSight.w;
    if (away > end + 0.5) return false;
    vec2 way = (pixel.xy - _HeroSight.xy) * _HeroSight.z;
    return grain < 0.72 * (1.0 - smoothstep(0.65, 1.2, abs(way.x) * away / end)) * smoothstep(-2.2, -1.5, way.y);
#endif
}
