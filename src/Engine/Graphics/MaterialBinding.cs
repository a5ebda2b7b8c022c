/*
 * Turns one material into what a draw needs, and compares version counters to redo work only when
 * an input has changed. Prepare keeps a program and fixed state for each pass, while Values keeps
 * one block for the current frame. Values gets that block from Write, which goes through the
 * shader's layout and looks up each field, down to WriteDefault when no value was set. Prepare
 * also discards the kept block when the shader changes, so it should run before Values.
 */
namespace Engine.Graphics;

/// <summary>What drawing works out from a material and keeps until something changes: its block on the device, programs and fixed state.</summary>
internal sealed class MaterialBinding(Material material)
{
    private PassBinding[] passes = [];
    private Shader? shader;
    private BufferSlice values;
    private int valuesFrame = -1;
    private int valuesVersion;
    private int materialVersion;

    /// <summary>
    /// A new entry has 0 in its versions, while those of a material and its values start at 1, so
    /// the first Prepare of a pass fills it.
    /// </summary>
    private struct PassBinding
    {
        public ShaderProgram? Program;
        public FixedState State;
        public int MaterialVersion;
        public int ValuesVersion;
        public int KeywordVersion;
    }

    /// <summary>The program and state of a pass by its number, or null when it does not compile.</summary>
    public ShaderProgram? Prepare(int pass, out FixedState state)
    {
        if (shader != material.Shader)
        {
            shader = material.Shader;
            passes = new PassBinding[shader.Passes.Count];
            // A destroyed shader is replaced by the built-in one without a new material version,
            // so Values couldn't notice the different layout by itself.
            valuesFrame = -1;
        }

        // A reference into the array, so that the assignments below are still there in the next
        // call.
        ref var binding = ref passes[pass];
        if (binding.MaterialVersion != material.Version || binding.KeywordVersion != ShaderGlobals.KeywordVersion)
        {
            binding.Program = shader.Passes[pass].GetProgram(KeywordsOf(shader.Passes[pass]));
            binding.KeywordVersion = ShaderGlobals.KeywordVersion;
            // Versions of values start at 1 and rise, so 0 forces the state below to be worked out
            // again even if no value changed.
            binding.ValuesVersion = 0;
        }

        if (binding.ValuesVersion != material.Values.Version)
        {
            binding.State = shader.Passes[pass].State.In(material);
            binding.ValuesVersion = material.Values.Version;
        }

        binding.MaterialVersion = material.Version;
        state = binding.State;
        return binding.Program;
    }

    /// <summary>The material's block on the device, written at most once a frame unless it changes.</summary>
    public BufferSlice Values(int frame)
    {
        if (valuesFrame == frame && valuesVersion == material.Values.Version && materialVersion == material.Version) return values;
        valuesFrame = frame;
        valuesVersion = material.Values.Version;
        materialVersion = material.Version;
        return values = Write(null);
    }

    /// <summary>A block in which a draw's own values go before the material's.</summary>
    public BufferSlice Write(MaterialBlock? own)
    {
        var layout = material.Shader.Layout;
        var slice = StreamBuffer.Take(layout.Size, out Span<byte> memory);
        // The flags take the first 16 bytes; the layout starts its fields behind them.
        System.Runtime.InteropServices.MemoryMarshal.Write(memory, GlobalValues.FlagsOf(material.KeywordSet));
        foreach (var field in layout.Fields) Write(field, own, memory[field.Start..]);
        return slice;
    }

    /// <summary>Finds a value in its order: the draw's, the material's, the global one, the shader's own.</summary>
    public void Write(in MaterialLayout.Field field, MaterialBlock? own, Span<byte> into)
    {
        var property = field.Property;
        ReadOnlySpan<float> found = own is null ? default : own.Find(property.Id, out _);
        var kind = ValueKind.Vector;
        if (!found.IsEmpty) found = own!.Find(property.Id, out kind);
        // A texture or buffer has no numbers, so it counts as not found and the search goes on.
        // Each search replaces the kind, which thus belongs to the numbers found.
        if (found.IsEmpty) found = material.Values.Find(property.Id, out kind);
        if (found.IsEmpty) found = ShaderGlobals.Values.Find(property.Id, out kind);
        if (found.IsEmpty)
        {
            WriteDefault(field, into);
            return;
        }

        ValueWriter.Write(found, kind, field.Size, property.Kind == ShaderPropertyKind.Int, property.Length, into);
    }

    private static void WriteDefault(in MaterialLayout.Field field, Span<byte> into)
    {
        var property = field.Property;
        if (property.Kind == ShaderPropertyKind.Matrix) return;
        Span<float> numbers = [property.Default.X, property.Default.Y, property.Default.Z, property.Default.W];
        // Int counts as Float here, because its default is also stored as a float in X.
        var kind = property.Kind switch
        {
            ShaderPropertyKind.Color => ValueKind.Color,
            ShaderPropertyKind.Vector => ValueKind.Vector,
            _ => ValueKind.Float,
        };
        // Each element of an array gets the same default, one stride apart: with a stride of 16,
        // element 2 starts at byte 32.
        for (int i = 0; i < property.Length; i++)
        {
            ValueWriter.Write(kind == ValueKind.Float ? numbers[..1] : numbers, kind, field.Size, property.Kind == ShaderPropertyKind.Int, 1,
                into[(i * ValueWriter.StrideOf(field.Size))..]);
        }
    }

    /// <summary>
    /// Sets bit i when variant i of the pass is on in the material or globally. With the first
    /// variant on in the material and the third globally, the result is 1 + 4 = 5.
    /// </summary>
    private ulong KeywordsOf(ShaderPass pass)
    {
        ulong keywords = 0;
        for (int i = 0; i < pass.Variants.Count; i++)
            if (material.KeywordSet.Contains(pass.Variants[i]) || ShaderGlobals.Keywords.Contains(pass.Variants[i])) keywords |= 1ul << i;
        return keywords;
    }
}
