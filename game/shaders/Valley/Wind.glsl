// Wind animation of plants: the displacement by the scene's wind with its gusts, and by the hero's feet.
// Small plants are flattened where the hero walks, and rise again.

global vec4 _Time;                       // (t / 20, t, 2t, 3t)
global vec4 _WindDirection = 1 0 0.3 0;  // its length is the strength
global vec4 _MainPlayerPosition;
global vec4 _PlayerEffect;               // the hero's position, seconds since the level was loaded
global vec4 _PlayerTrail[5];             // the last positions of the hero, the current one first
global sampler2D _WindTexture = clear;   // trampled plants, repeated every 30 metres; alpha: how flat they still are

// A separate wind for flower fields.
global vec4 _WindParams;                 // direction (xy), strength, speed
global vec4 _WaveParams;                 // x: waves per metre
global vec4 _SpecalWindParams;           // a gust that crosses the field: start and end along the wind direction, strength

vec3 pressedBy(vec3 foot, vec3 world)
{
    vec3 away = world - foot;
    return vec3(away.x, -0.25, away.z) * max(0.0, 1.0 - dot(away, away) * 2.2);
}

vec3 trodden(vec3 world)
{
    vec4 way = textureLod(_WindTexture, world.xz / 30.0, 0.0);
    vec3 toHero = world - _MainPlayerPosition.xyz;
    return vec3(way.r - 0.5, -0.28, way.b - 0.5) * (way.a * step(dot(toHero, toHero), 190.0));
}

// Returns the displacement of any plant. height: metres above the root; tall plants lean. loose: 0 for stiff parts, 1 for the tip of a leaf.
vec3 push(vec3 world, float height, float loose)
{
    float along = dot(world.xz, _WindDirection.xz);
    float gust = sin(_Time.y * 0.9 - along * 0.11) + 0.5 * sin(_Time.y * 2.1 - along * 0.23 + world.z * 0.31);
    float lean = (0.0011 * height * height + 0.05 * loose) * (1.2 + gust);
    float flutter = 0.04 * loose * sin(_Time.y * 3.7 + dot(world, vec3(2.1, 3.3, 1.7)));
    vec3 wind = vec3(_WindDirection.x * lean, 0.0, _WindDirection.z * lean) + flutter * vec3(1.0, 0.6, 0.0);
    vec3 steps = pressedBy(_PlayerEffect.w > 0.0 ? _PlayerEffect.xyz : _MainPlayerPosition.xyz, world) + 0.5 * pressedBy(_PlayerTrail[4].xyz, world);
    return wind + loose * steps;
}

vec3 pushLow(vec3 world, float loose)
{
    return push(world, 0.0, loose) + loose * trodden(world);
}

vec3 seaPush(vec3 world, float loose)
{
    float along = dot(world.xz, _WindParams.xy);
    float wave = sin(6.2831853 * _WaveParams.x * along + _WindParams.w * _Time.y + 0.6 * sin(world.x * 0.21 - world.z * 0.17));
    float gust = clamp((along - _SpecalWindParams.x) / max(_SpecalWindParams.y - _SpecalWindParams.x, 0.01), 0.0, 1.0);
    gust = _SpecalWindParams.z * smoothstep(0.0, 0.2, gust) * smoothstep(1.0, 0.4, gust) * (0.8 + 0.2 * sin(_Time.y * 9.0 + along * 2.0));
    float lean = loose * 0.3 * (_WindParams.z * (1.0 + 2.0 * wave) + gust);
    return vec3(-_WindParams.x * lean, -0.4 * lean * lean, -_WindParams.y * lean);
}
