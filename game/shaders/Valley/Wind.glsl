// A gentle wind from the west. Tall things lean with it, and leaves flutter.

global vec4 _Time;               // (t / 20, t, 2t, 3t)

vec3 inWind(vec3 point, float hold)
{
    vec3 world = toWorld(point);
    float gust = sin(_Time.y * 0.9 - world.x * 0.11 - world.z * 0.06) + 0.5 * sin(_Time.y * 2.1 - world.x * 0.23 + world.z * 0.31);
    float lean = 0.0011 * point.y * point.y * (1.2 + gust);
    float flutter = (1.0 - hold) * 0.05 * sin(_Time.y * 3.7 + dot(world, vec3(2.1, 3.3, 1.7)));
    return world + vec3(lean + flutter, flutter * 0.6, lean * 0.3);
}
