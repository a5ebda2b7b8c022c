// Cuts an opening into posts and trunks between the camera and the hero, and near the camera, so that the view is never from inside of a
// beam. Walls farther away stay whole, since the opening would show the inside of houses.

// Compiled only for objects that may be in the way.
variants OPENS_VIEW

global vec4 _HeroSight;                  // opening in front of the hero: centre in pixels, 1 / half its width, 1 / distance at which it ends; 0 without a hero

// Whether to discard a pixel. Dithered: fewer pixels are discarded towards the edge of the opening.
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
