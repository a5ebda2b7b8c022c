// Projects a silhouette onto the ground as a shadow, which fades towards the edge of its texture.

queue 2450

properties
{
    texture _ShadowTex = black
    float _Strength = 0.5
}

pass "UniversalForward"
{
    blend TargetColor Zero
    zwrite off
    ztest LessEqual
    offset -1 -1

    varyings
    {
        vec4 place;
        float facing;
    }

    code
    {
        global mat4 _Projector;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(vertexPosition);
            place = _Projector * vec4(world, 1.0);
            facing = normalToWorld(vertexNormal).y;
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec2 at = place.xy / place.w;
            vec2 room = 1.0 - abs(at);
            float edge = clamp(min(room.x, room.y) * 8.0, 0.0, 1.0) * step(abs(place.z), place.w) * step(0.0, facing);
            vec2 pixel = 1.5 / vec2(textureSize(_ShadowTex, 0));
            at = at * 0.5 + 0.5;
            float shadow = 0.25 * (texture(_ShadowTex, at + pixel).r + texture(_ShadowTex, at - pixel).r
                + texture(_ShadowTex, at + vec2(pixel.x, -pixel.y)).r + texture(_ShadowTex, at + vec2(-pixel.x, pixel.y)).r);
            color = vec4(mix(vec3(1.0), vec3(0.35, 0.42, 0.6), shadow * edge * _Strength), 1.0);
        }
    }
}
