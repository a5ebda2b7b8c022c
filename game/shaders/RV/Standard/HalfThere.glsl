properties
{
    float _SrcBlend = 5
    float _DstBlend = 10
    float _Opacity = 0.45
}
