// Returns how dark the sky is: 0 by day, 1 after the last light. Needs "Air".

float night()
{
    return smoothstep(0.12, 0.03, dot(_SkyTop.rgb, vec3(0.25, 0.65, 0.1)));
}
