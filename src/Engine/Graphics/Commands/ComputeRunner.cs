/*
 * Hands values to compute programs and dispatches their kernels. CommandRunner sends its remaining
 * kinds here, each with its program as the Subject. Dispatch reads the program's values when it
 * binds resources, so the commands that set them must come before it.
 */
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Executes compute shaders, and the commands that set their values.</summary>
internal static class ComputeRunner
{
    public static void Run(in CommandBuffer.Command command, ReadOnlySpan<float> numbers)
    {
        var program = (ComputeProgram)command.Subject!;
        switch (command.Kind)
        {
            case CommandKind.SetComputeNumbers:
                program.Values.SetNumbers(command.Id, command.ValueKind, numbers);
                break;
            case CommandKind.SetComputeTexture:
                program.SetTexture(command.Id, Targets.Find(command.Source));
                break;
            case CommandKind.SetComputeBuffer:
                program.SetBuffer(command.Id, command.Buffer);
                break;
            case CommandKind.Dispatch:
                // The group counts are cut to whole numbers, so 0.5 becomes 0 and nothing is
                // dispatched.
                Dispatch(program, command.First, (int)numbers[0], (int)numbers[1], (int)numbers[2]);
                break;
        }
    }

    public static void Dispatch(ComputeProgram program, int index, int x, int y, int z)
    {
        if (!program || program.GetKernel(index) is not { } kernel || x < 1 || y < 1 || z < 1) return;
        var gl = GraphicsDevice.Gl;
        RenderState.UseProgram(kernel.Handle.Name);
        Drawing.BindGlobals();
        RenderState.BindUniforms(1, program.Layout.Write(program.Values, null, null));
        // A texture missing from the program falls back to the shader globals, then to a default.
        // Buffers and images come from the program alone and are skipped if missing.
        foreach (var slot in kernel.Textures) RenderState.BindTexture(slot.Place, Drawing.FindTexture(slot, program.Values, null));
        foreach (var slot in kernel.Buffers)
            if (program.Values.GetBuffer(slot.Id) is { } buffer) RenderState.BindStorage((uint)slot.Place, buffer.Slice);
        foreach (var slot in kernel.Images)
        {
            if (program.Values.GetTexture(slot.Id) is not RenderTexture image) continue;
            gl.BindImageTexture((uint)slot.Place, image.Ready(), 0, false, 0, GLEnum.ReadWrite, (GLEnum)FormatTable.Of(image.Format).Plain);
            image.MarkDrawn();
        }

        gl.DispatchCompute((uint)x, (uint)y, (uint)z);
        // Makes the kernel's writes visible to later draws and dispatches, which could otherwise
        // read old data.
        gl.MemoryBarrier(MemoryBarrierMask.AllBarrierBits);
    }
}
