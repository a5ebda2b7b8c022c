namespace Engine.Graphics;

/// <summary>Executes draw commands with explicit matrices, for meshes that are not renderers of the scene.</summary>
internal static class DirectDraws
{
    private static readonly Matrix4x4[] unmoved = [Matrix4x4.Identity];

    public static void Draw(in CommandBuffer.Command command, ReadOnlySpan<Matrix4x4> matrices)
    {
        var mesh = (Mesh)command.Subject!;
        if (!mesh || !command.Material || command.First >= mesh.SubMeshes.Count) return;
        var material = command.Material!;
        bool indirect = command.Kind == CommandKind.DrawIndirect;
        if (indirect) matrices = unmoved;
        var objects = WriteObjects(material, matrices, command.Block, out bool mirrored);

        int last = material.Shader.Passes.Count - 1;
        int from = command.Second < 0 ? 0 : Math.Min(command.Second, last), to = command.Second < 0 ? last : from;
        for (int pass = from; pass <= to; pass++)
        {
            if (!Drawing.BindPass(material, pass, command.Block, mirrored)) continue;
            if (indirect) Drawing.DrawIndirect(mesh, command.First, objects, command.Buffer!, command.Third);
            else Drawing.Draw(mesh, command.First, objects, 0, matrices.Length);
        }
    }

    /// <summary>Writes an object record for each matrix to the GPU and returns their range. Also binds the per-instance values.</summary>
    /// <param name="mirrored">Whether the first matrix mirrors the mesh. The same is assumed of all others.</param>
    private static BufferSlice WriteObjects(Material material, ReadOnlySpan<Matrix4x4> matrices, MaterialBlock? block, out bool mirrored)
    {
        var layout = material.Shader.Layout;
        int width = layout.InstanceSize;
        mirrored = matrices.Length > 0 && new ObjectRecord(matrices[0]).IsMirrored;
        var slice = StreamBuffer.TakeObjects(matrices.Length, out var objects);
        for (int i = 0; i < matrices.Length; i++) objects[i] = new ObjectRecord(matrices[i]) { FirstValue = (uint)(i * width / 16) };
        if (width > 0)
        {
            var values = StreamBuffer.Take(matrices.Length * width, out Span<byte> own);
            layout.WriteInstances(material.Values, block, 0, matrices.Length, own);
            Drawing.SetInstanceValues(values);
        }

        return slice;
    }
}
