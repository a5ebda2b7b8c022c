// Special effects of characters and objects: rim light, x-ray, burning, crumbling to dust
// and dissolving. Controlled by ShaderView and MonsterShaderView.

properties
{
    float _RimPower = 0.5
    color _RimColor = 1 1 1 1
    texture _DissolveTexture = grey          // its dark areas disappear first
    vector _DissolveParam = 0 0.03 -33.3 0   // the burning edge: progress from x to y. progress * z + w is 0 at x and -1 at y
    float _DissolvePower = -0.2              // progress for all materials of a kind: from -0.2 to 0.5
}

switches _RIMEFFECT_ON _BURNEFFECT_ON _STONEEFFECT_ON _DISSOLVEEFFECT_ON _XRAY_ON

code
{
    #define OWN_LOOK
    #define OWN_HOLES

    float chance(vec3 cell)
    {
        return fract(sin(dot(cell, vec3(12.99, 78.23, 37.72))) * 43758.5);
    }

    // Returns the progress, 0 to 1, at which a point disappears: by the texture, and in small random cells.
    float goesAt(vec3 place, vec2 at)
    {
        return clamp(texture(_DissolveTexture, at).r - 0.214 + chance(floor(place * 24.0)), 0.0, 0.999);
    }

    float gone()
    {
        return _DISSOLVEEFFECT_ON ? (_DissolvePower + 0.2) / 0.7 : _BURNEFFECT_ON || _STONEEFFECT_ON ? _DissolveParam.x : 0.0;
    }

    bool isHole(vec3 place, vec2 at)
    {
        return goesAt(place, at) < gone();
    }

    vec3 ownPaint(vec3 paint, vec3 place, vec2 at)
    {
    #ifdef FRAGMENT
        if (isHole(place, at)) discard;
    #endif
        return _STONEEFFECT_ON ? vec3(dot(paint, vec3(0.3, 0.6, 0.1))) : paint;
    }

    vec3 ownGlow(vec3 place, vec3 world, vec2 at, float rim)
    {
        vec3 light = vec3(0.0);
        if (_RIMEFFECT_ON) light += _RimColor.rgb * (rim * rim * _RimPower);
        if (_XRAY_ON) light += vec3(0.4, 0.75, 1.0) * (rim * rim);
        if (_BURNEFFECT_ON) light += vec3(3.0, 1.2, 0.3) * clamp(1.0 - (goesAt(place, at) - gone()) * 8.0, 0.0, 1.0) * step(0.001, gone());
        return light;
    }
}

include "SimplePBR.glsl"
