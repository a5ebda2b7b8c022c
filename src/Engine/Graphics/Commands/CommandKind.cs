/*
 * Tells CommandRunner how to read a recorded command's fields and numbers; the kinds that have no
 * case there are passed on to ComputeRunner.
 */
namespace Engine.Graphics;

internal enum CommandKind : byte
{
    GetTemporary,
    ReleaseTemporary,
    AddColorTarget,
    SetTargets,
    Clear,
    SetViewport,
    SetScissor,
    DisableScissor,
    Blit,
    Show,
    GenerateMips,
    SetMatrices,
    SetInvertedCulling,
    SetGlobalNumbers,
    SetGlobalTexture,
    SetGlobalBuffer,
    SetKeyword,
    DrawMesh,
    DrawInstanced,
    DrawIndirect,
    SetComputeNumbers,
    SetComputeTexture,
    SetComputeBuffer,
    Dispatch,
}
