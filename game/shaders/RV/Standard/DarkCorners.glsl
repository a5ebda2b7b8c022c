// The last pass of the shaders that find dark corners: the picture takes them on. No place loses much more than half of its light,
// and what is left leans towards blue.

pass "Composite"
{
    blend TargetColor Zero

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(mix(vec3(0.42, 0.47, 0.6), vec3(1.0), texture(_BlitTex, uv).r), 1.0);
        }
    }
}
