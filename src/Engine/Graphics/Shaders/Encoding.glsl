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
