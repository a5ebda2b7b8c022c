// The last pass of the shaders that find dark corners: the picture takes them on.

pass "Composite"
{
    blend TargetColor Zero

    code
    {
        #include "Corners.glsl"
    }

    fragment
    {
        out vec4 color;

        void main()
        {
            color = vec4(leftInCorner(texture(_BlitTex, uv).r), 1.0);
        }
    }
}
