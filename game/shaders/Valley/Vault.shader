// Underground masonry with baked lighting. The sun is used only for the shadows of characters.

include "LitProperties"

code
{
    #include "Lighting"
    #include "Air"
}

pass "UniversalForward"
{
    varyings
    {
        vec3 paint;
        vec3 air;
        vec3 lantern;                // light of the carried lantern
        ShadowPlace shadow;
        vec2 lightPlace;
    }

    vertex
    {
        void main()
        {
            vec3 world = toWorld(vertexPosition);
            lightPlace = vertexUv1 * lightMapPlacement.xy + lightMapPlacement.zw;
            // Stones are small enough for per-vertex fog.
            air = withFog(vec3(0.0), world);
            paint = vertexLight().rgb * _Color.rgb * (withFog(vec3(1.0), world) - air);
            lantern = carriedLight(world, normalToWorld(vertexNormal));
            shadow = shadowPlace(world + normalToWorld(vertexNormal) * 0.04);
            gl_Position = toClip(world);
        }
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            vec3 light = texture(_LightMap, lightPlace).rgb * (0.45 + 0.55 * sunReaches(shadow));
            color = vec4(paint * (light + lantern) + air, 1.0);
        }
    }
}
