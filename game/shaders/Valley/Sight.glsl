// Whatever stands between the eye and the hero opens before him, so that no post and no trunk hides him; wider within a metre of the
// eye, so that nobody looks out of a beam. Walls farther off stay whole: one would see into houses.

// Only what may be in the way has the code for it.
variants OPENS_VIEW

global vec4 _HeroSight;                  // pixels of his middle, 1 / half the width of the opening, 1 / the distance at which it ends; 0 without a hero

// Whether a pixel is in the way. Towards the edge of the opening fewer and fewer are.
bool hidesHero(vec4 pixel)
{
#ifndef OPENS_VIEW
    return false;
#else
    if (pixel.w < _HeroSight.w || _HeroSight.w == 0.0) return false;
    vec2 aside = (pixel.xy - _HeroSight.xy) * _HeroSight.z * vec2(1.0, 0.6);
    float near = max(pixel.w - max(1.05 * _HeroSight.w, 0.9), 0.0);
    float grain = fract(52.9829189 * fract(dot(pixel.xy, vec2(0.06711056, 0.00583715))));
    return dot(aside, aside) < 0.55 + 0.6 * grain + 900.0 * near * near * (0.9 + 0.2 * grain);
#endif
}
