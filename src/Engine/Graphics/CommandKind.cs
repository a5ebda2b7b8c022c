/*
 * Tells which operation a recorded command stands for, and so which of its fields carry arguments.
 */
namespace Engine.Graphics;

internal enum CommandKind : byte
{
    GetTemporary,
    ReleaseTemporary,
    /// <summary>
    /// Recorded once per colour target, before the SetTargets that holds the depth target.
    /// </summary>
    AddColorTarget,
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
