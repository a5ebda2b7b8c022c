// Faces of player characters: two mask textures define where make-up colours are applied, and the touched part of the face glows.

properties
{
    texture _FacialMask0 = black
    color _FacialMask0RColor = 0 0 0 0        // alpha: strength
    color _FacialMask0GColor = 0 0 0 0
    color _FacialMask0BColor = 0 0 0 0
    texture _FacialMask1 = black
    color _FacialMask1RColor = 0 0 0 0
    color _FacialMask1GColor = 0 0 0 0
    color _FacialMask1BColor = 0 0 0 0

    texture _FacialTouchMask = clear          // red: index of the face part, in steps of 1/32
    vector _FacialTouchParams = 0 0 0 0       // the parts from x to y glow with strength z
    vector _FacialTouchFlowParams = 0 0 0 0   // radius of a ring that spreads
    vector _FacialTouchPos = 0 0 0 0          // from this position
}

switches _FACIAL_ON _FACIALTOUCHMASK_ON

code
{
    #define OWN_LOOK

    vec3 colored(vec3 paint, vec3 cover, vec4 red, vec4 green, vec4 blue)
    {
        paint = mix(paint, red.rgb, cover.r * red.a);
        paint = mix(paint, green.rgb, cover.g * green.a);
        return mix(paint, blue.rgb, cover.b * blue.a);
    }

    vec3 ownPaint(vec3 paint, vec3 place, vec2 at)
    {
        if (!_FACIAL_ON) return paint;
        paint = colored(paint, texture(_FacialMask0, at).rgb, _FacialMask0RColor, _FacialMask0GColor, _FacialMask0BColor);
        return colored(paint, texture(_FacialMask1, at).rgb, _FacialMask1RColor, _FacialMask1GColor, _FacialMask1BColor);
    }

    vec3 ownGlow(vec3 place, vec3 world, vec2 at, float rim)
    {
        if (!_FACIALTOUCHMASK_ON) return vec3(0.0);
        vec4 part = texture(_FacialTouchMask, at);
        float touched = part.a * step(_FacialTouchParams.x, part.r) * step(part.r, _FacialTouchParams.y);
        float ring = 1.0 - smoothstep(0.0, 0.012, abs(distance(world, _FacialTouchPos.xyz) - _FacialTouchFlowParams.x));
        return vec3(1.0, 0.75, 0.45) * (touched * _FacialTouchParams.z * (1.0 + ring));
    }
}

include "SimplePBR.glsl"
