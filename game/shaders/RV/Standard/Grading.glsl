// Maps unlimited light values to the colour grading table (LUT): with more resolution in the dark, like human vision.

const float gradingMiddle = 0.6;
const float gradingSlices = 128.0;       // slices along blue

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
