// The properties of transparent variants: alpha blending with an opacity of 0.45.

properties
{
    float _SrcBlend = 5
    float _DstBlend = 10
    float _Opacity = 0.45
}
