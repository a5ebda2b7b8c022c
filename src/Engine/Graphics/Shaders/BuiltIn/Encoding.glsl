// From amounts of light to what displays show.

// Leaves the dark and the middle as they are and lets the bright fade softly into white.
vec3 filmic(vec3 light)
{
    const float shoulder = 0.55;
    vec3 over = max(light - shoulder, 0.0);
    return min(light, shoulder) + over / (1.0 + over / (1.0 - shoulder));
}

// Close to the exact curve, at a fraction of its cost.
vec3 encode(vec3 light)
{
    vec3 root = sqrt(light);
    vec3 fourth = sqrt(root);
    vec3 eighth = sqrt(fourth);
    return max(0.662002687 * root + 0.684122060 * fourth - 0.323583601 * eighth - 0.0225411470 * light, 0.0);
}

// Half a step of noise hides the steps of 8 bits in wide, soft gradients.
float dither(vec2 pixel)
{
    return (fract(52.9829189 * fract(dot(pixel, vec2(0.06711056, 0.00583715)))) - 0.5) / 255.0;
}

global float _LinearTarget;          // 1 while the target holds amounts of light

// What is drawn over the finished picture brings its encoding along.
vec3 forTarget(vec3 light)
{
    return _LinearTarget > 0.5 ? light : encode(light);
}
