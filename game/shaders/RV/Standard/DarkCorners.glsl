// The last pass of the ambient occlusion shaders: applies the result to the image.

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
