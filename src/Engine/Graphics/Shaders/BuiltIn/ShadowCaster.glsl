// Renders depth only, for shadow maps. Surfaces are offset by their slope, to avoid shadow acne.
// Shaders that define OWN_HOLES provide isHole(), which returns whether a point of the surface lets light through.

colormask 0
cull _Cull
offset 2.5 4
variants ALPHA_TEST_ON

code
{
    global vec4 _ShadowBias;         // offset along the light, offset along the normal
    global vec4 _LightDirection;     // direction to the light
}

varyings
{
    vec2 casterUv;
    vec3 casterPlace;
}

vertex
{
    void main()
    {
        vec3 world = toWorld(vertexPosition);
        vec3 normal = normalToWorld(vertexNormal);
        float slope = 1.0 - clamp(dot(normal, _LightDirection.xyz), 0.0, 1.0);
        world += _LightDirection.xyz * _ShadowBias.x + normal * (slope * _ShadowBias.y);
        casterPlace = vertexPosition;
        casterUv = vertexUv * _MainTex_ST.xy + _MainTex_ST.zw;
        gl_Position = toClip(world);
    }
}

fragment
{
    void main()
    {
#ifdef ALPHA_TEST_ON
        if (texture(_MainTex, casterUv).a * _Color.a < _Cutoff) discard;
#endif
#ifdef OWN_HOLES
        if (isHole(casterPlace, casterUv)) discard;
#endif
    }
}
