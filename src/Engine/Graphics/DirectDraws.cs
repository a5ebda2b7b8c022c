/*
 * Carries out a draw command that brings its own matrices. Draw checks the command, has Place
 * write and bind the instance data once, then goes through the wanted passes, which share that
 * data. The memory comes from StreamBuffer and is valid only within the frame, so the draws must
 * follow at once.
 */
namespace Engine.Graphics;

/// <summary>Draws meshes at given places, outside the scene's own records.</summary>
internal static class DirectDraws
{
    private static readonly Matrix4x4[] unmoved = [Matrix4x4.Identity];

    public static void Draw(in CommandBuffer.Command command, ReadOnlySpan<Matrix4x4> matrices)
    {
        var mesh = (Mesh)command.Subject!;
        if (!mesh || !command.Material || command.First >= mesh.SubMeshes.Count) return;
        var material = command.Material!;
        bool indirect = command.Kind == CommandKind.DrawIndirect;
        // An indirect draw ignores the given matrices and gets a single record with the identity.
        if (indirect) matrices = unmoved;
        var numbers = Place(material, matrices, command.Block, out bool mirrored);

        int last = material.Shader.Passes.Count - 1;
        // A negative number selects all passes, a larger one is limited to the last: with 3
        // passes, 5 draws only pass 2.
        int from = command.Second < 0 ? 0 : Math.Min(command.Second, last), to = command.Second < 0 ? last : from;
        for (int pass = from; pass <= to; pass++)
        {
            if (!Drawing.Use(material, pass, command.Block, mirrored)) continue;
            if (indirect) Drawing.DrawIndirect(mesh, command.First, numbers, command.Buffer!, command.Third);
            else Drawing.Draw(mesh, command.First, numbers, 0, matrices.Length);
        }
    }

    /// <summary>Writes the records and values of the instances, and answers their numbers.</summary>
    private static BufferSlice Place(Material material, ReadOnlySpan<Matrix4x4> matrices, MaterialBlock? block, out bool mirrored)
    {
        var records = StreamBuffer.Take(matrices.Length * ObjectRecord.Size, out Span<byte> memory);
        var placed = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, ObjectRecord>(memory);
        for (int i = 0; i < matrices.Length; i++) placed[i] = new ObjectRecord(matrices[i]);
        // Culling is set once per draw, so the first matrix decides for all instances. Its record
        // is built anew because the stream memory is mapped only for writing.
        mirrored = matrices.Length > 0 && new ObjectRecord(matrices[0]).IsMirrored;
        Drawing.SetRecords(records);

        var layout = material.Shader.Layout;
        int width = layout.InstanceSize;
        if (width > 0)
        {
            var values = StreamBuffer.Take(matrices.Length * width, out Span<byte> own);
            for (int i = 0; i < matrices.Length; i++) layout.WriteInstance(material.Values, block, i, own.Slice(i * width, width));
            Drawing.SetInstanceValues(values);
        }

        var slice = StreamBuffer.Take(matrices.Length * 8, out Span<byte> numbered);
        var numbers = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, InstanceNumber>(numbered);
        // Pairs the record's index with the start of the instance's values in steps of 16 bytes:
        // for a width of 48, instance 2 starts at 6. Without values, the start is 0.
        for (int i = 0; i < matrices.Length; i++) numbers[i] = new InstanceNumber((uint)i, (uint)(i * width / 16));
        return slice;
    }
}
