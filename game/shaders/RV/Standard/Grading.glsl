// How amounts of light without an upper end are spread over the table of colours: finer where it is dark, as eyes are.

const float gradingMiddle = 0.6;
const float gradingSlices = 128.0;       // along blue

vec3 toTable(vec3 light)
{
    vec3 root = sqrt(max(light, 0.0));
    return root / (root + gradingMiddle);
}

vec3 fromTable(vec3 place)
{
    vec3 root = gradingMiddle * place / max(1.0 - place, 0.02);
    return root * root;
}
