// How dark the sky is: 0 by day, 1 when the last light has gone. Needs "Air".

float night()
{
    return smoothstep(0.12, 0.03, dot(_SkyTop.rgb, vec3(0.25, 0.65, 0.1)));
}
