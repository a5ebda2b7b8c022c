namespace Engine.Graphics;

internal enum CommandKind : byte
{
    GetTemporary,
    ReleaseTemporary,
    SetTargets,
    Clear,
    SetViewport,
    SetScissor,
    DisableScissor,
    Blit,
    GenerateMips,
    SetMatrices,
    SetInvertedCulling,
    SetGlobalNumbers,
    SetGlobalTexture,
    SetGlobalBuffer,
    SetKeyword,
    SetShadowSampling,
    DrawMesh,
    DrawInstanced,
    DrawIndirect,
    SetComputeNumbers,
    SetComputeTexture,
    SetComputeBuffer,
    Dispatch,
}
