// Small plants give way to the hero's feet, and rise again behind him where his steps are followed.

global vec4 _MainPlayerPosition;
global vec4 _PlayerTrail[5];             // where he has just been, the latest first

vec3 pressed(vec3 world, vec3 foot, float loose)
{
    vec3 away = world - foot;
    float near = max(0.0, 1.0 - dot(away, away) * 2.2) * loose;
    return vec3(away.x, -0.25, away.z) * near;
}

vec3 underfoot(vec3 world, float loose)
{
    return world + pressed(world, _MainPlayerPosition.xyz, loose) + 0.5 * pressed(world, _PlayerTrail[4].xyz, loose);
}
