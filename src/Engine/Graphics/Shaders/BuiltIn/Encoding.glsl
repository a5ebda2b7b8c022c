// Tone mapping, and conversion from linear light to sRGB.

// A filmic tone mapping curve: leaves dark and medium values unchanged and compresses bright ones smoothly towards white.
vec3 filmic(vec3 light)
{
    const float shoulder = 0.55;
    vec3 over = max(light - shoulder, 0.0);
    return min(light, shoulder) + over / (1.0 + over / (1.0 - shoulder));
}

// Converts from linear light to sRGB, with an approximation that is much faster than the exact curve.
vec3 encode(vec3 light)
{
    vec3 root = sqrt(light);
    vec3 fourth = sqrt(root);
    vec3 eighth = sqrt(fourth);
    return max(0.662002687 * root + 0.684122060 * fourth - 0.323583601 * eighth - 0.0225411470 * light, 0.0);
}

// Dithering: noise of half a step hides the banding of 8-bit colours in smooth gradients.
float dither(vec2 pixel)
{
    return (fract(52.9829189 * fract(dot(pixel, vec2(0.06711056, 0.00583715)))) - 0.5) / 255.0;
}

global float _LinearTarget;          // 1 while the target stores linear light

// Converts a colour for the current target: to sRGB when drawing over the finished frame.
vec3 forTarget(vec3 light)
{
    return _LinearTarget > 0.5 ? light : encode(light);
}
