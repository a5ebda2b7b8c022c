// The properties that shaders for lit surfaces have in common.

properties
{
    color _Color = 1 1 1 1
    color _MainColor = 1 1 1 1       // alpha fades out objects that hide the hero
    texture _MainTex = white
    color _EmissionColor = 0 0 0 1
    float _Cutoff = 0.5
    float _SrcBlend = 1
    float _DstBlend = 0
    float _ZWrite = 1
    float _Cull = 2
}
