// What is left of the light in a corner. No place loses much more than half of it, and the rest leans towards blue.
vec3 leftInCorner(float open)
{
    return mix(vec3(0.42, 0.47, 0.6), vec3(1.0), open);
}
