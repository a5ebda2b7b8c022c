// Returns the colour of the light that ambient occlusion leaves. It never removes much more than half of the light, and tints the rest blue.
vec3 leftInCorner(float open)
{
    return mix(vec3(0.42, 0.47, 0.6), vec3(1.0), open);
}
