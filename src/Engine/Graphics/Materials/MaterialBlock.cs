using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>A set of shader property values. On a renderer or draw call, it overrides the values of the material.</summary>
/// <remarks>Can be cleared and refilled in every frame without allocations. Renderers and command buffers copy a block that they are given.</remarks>
public sealed class MaterialBlock
{
    private struct Entry
    {
        public ValueKind Kind;

        /// <summary>The index of the value's first number in <see cref="numbers"/>.</summary>
        public int Start;
        public int Length;
        /// <summary>The reserved length of the value in <see cref="numbers"/>, which may exceed <see cref="Length"/>.</summary>
        public int Capacity;
        public EngineObject? Resource;
    }

    private int[] ids = new int[8];
    private Entry[] entries = new Entry[8];
    private float[] numbers = new float[32];
    private int numbersUsed;

    public int Count { get; private set; }

    public bool IsEmpty => Count == 0;

    /// <summary>Increases when a number is set or removed. Textures and buffers don't count, since they are looked up for each draw.</summary>
    internal int Version { get; private set; } = 1;

    /// <summary>Increases when a texture or buffer is set or removed.</summary>
    internal int ResourceVersion { get; private set; }

    /// <summary>Whether this block contains the shader globals.</summary>
    internal bool IsGlobal { get; init; }

    /// <summary>Increases when a shader global is set that is also a material property: cached uniform blocks are then out of date.</summary>
    internal int MaterialVersion { get; private set; } = 1;

    // ---- Writing ---------------------------------------------------------------------------------------------

    public void SetFloat(PropertyId id, float value) => Write(id, ValueKind.Float, 1)[0] = value;

    public void SetInt(PropertyId id, int value) => Write(id, ValueKind.Int, 1)[0] = BitConverter.Int32BitsToSingle(value);

    public void SetVector(PropertyId id, Vector4 value) => value.CopyTo(Write(id, ValueKind.Vector, 4));

    /// <summary>Sets an sRGB colour; shaders receive it in linear light.</summary>
    public void SetColor(PropertyId id, Color value) => ((Vector4)value).CopyTo(Write(id, ValueKind.Color, 4));

    public void SetMatrix(PropertyId id, in Matrix4x4 value) => MemoryMarshal.Write(MemoryMarshal.AsBytes(Write(id, ValueKind.Matrix, 16)), value);

    public void SetFloats(PropertyId id, ReadOnlySpan<float> values) => values.CopyTo(Write(id, ValueKind.Float, values.Length));

    public void SetVectors(PropertyId id, ReadOnlySpan<Vector4> values) =>
        MemoryMarshal.Cast<Vector4, float>(values).CopyTo(Write(id, ValueKind.Vector, values.Length * 4));

    public void SetMatrices(PropertyId id, ReadOnlySpan<Matrix4x4> values) =>
        MemoryMarshal.Cast<Matrix4x4, float>(values).CopyTo(Write(id, ValueKind.Matrix, values.Length * 16));

    /// <summary>Sets a texture; null removes it, so that the value with the next lower precedence applies.</summary>
    public void SetTexture(PropertyId id, Texture? value) => SetResource(id, ValueKind.Texture, value);

    public void SetBuffer(PropertyId id, GraphicsBuffer? value) => SetResource(id, ValueKind.Buffer, value);

    internal void SetNumbers(PropertyId id, ValueKind kind, ReadOnlySpan<float> values) => values.CopyTo(Write(id, kind, values.Length));

    public void Clear()
    {
        Array.Clear(entries, 0, Count);
        Count = 0;
        numbersUsed = 0;
        Version++;
        ResourceVersion++;
    }

    public void Remove(PropertyId id)
    {
        int index = IndexOf(id);
        if (index < 0) return;
        if (entries[index].Length > 0) Version++;
        else ResourceVersion++;
        Free(entries[index].Start, entries[index].Capacity);
        Count--;
        ids[index] = ids[Count];
        entries[index] = entries[Count];
        entries[Count] = default;
    }

    /// <summary>Removes a range of <see cref="numbers"/>, and moves the values behind it.</summary>
    private void Free(int start, int length)
    {
        if (length == 0) return;
        numbers.AsSpan((start + length)..numbersUsed).CopyTo(numbers.AsSpan(start));
        numbersUsed -= length;
        foreach (ref var entry in entries.AsSpan(0, Count))
            if (entry.Start > start) entry.Start -= length;
    }

    public void CopyFrom(MaterialBlock other)
    {
        Clear();
        Grow(ref ids, other.Count);
        Grow(ref entries, other.Count);
        Grow(ref numbers, other.numbersUsed);
        other.ids.AsSpan(0, other.Count).CopyTo(ids);
        other.entries.AsSpan(0, other.Count).CopyTo(entries);
        other.numbers.AsSpan(0, other.numbersUsed).CopyTo(numbers);
        Count = other.Count;
        numbersUsed = other.numbersUsed;
    }

    // ---- Reading ---------------------------------------------------------------------------------------------

    public bool Has(PropertyId id) => IndexOf(id) >= 0;

    public float GetFloat(PropertyId id)
    {
        var values = Find(id, out var kind);
        return values.IsEmpty ? 0 : kind == ValueKind.Int ? BitConverter.SingleToInt32Bits(values[0]) : values[0];
    }

    public int GetInt(PropertyId id)
    {
        var values = Find(id, out var kind);
        return values.IsEmpty ? 0 : kind == ValueKind.Int ? BitConverter.SingleToInt32Bits(values[0]) : (int)values[0];
    }

    public Vector4 GetVector(PropertyId id) => Find(id, out _) is { Length: >= 4 } values ? new Vector4(values) : default;

    /// <summary>Returns the colour in sRGB, as it was set; transparent black if it wasn't.</summary>
    public Color GetColor(PropertyId id) => (Color)GetVector(id);

    public Matrix4x4 GetMatrix(PropertyId id) =>
        Find(id, out _) is { Length: >= 16 } values ? MemoryMarshal.Read<Matrix4x4>(MemoryMarshal.AsBytes(values)) : Matrix4x4.Identity;

    public Texture? GetTexture(PropertyId id) => GetResource(id) as Texture;

    public GraphicsBuffer? GetBuffer(PropertyId id) => GetResource(id) as GraphicsBuffer;

    /// <summary>Returns the numbers of a value or array, and their type; empty if it isn't set, or is a texture or buffer.</summary>
    internal ReadOnlySpan<float> Find(PropertyId id, out ValueKind kind)
    {
        int index = IndexOf(id);
        kind = index < 0 ? default : entries[index].Kind;
        return index < 0 ? default : numbers.AsSpan(entries[index].Start, entries[index].Length);
    }

    internal EngineObject? GetResource(PropertyId id) => IndexOf(id) is >= 0 and var index ? entries[index].Resource.OrNull() : null;

    internal PropertyId IdAt(int index) => new(ids[index]);

    private void SetResource(PropertyId id, ValueKind kind, EngineObject? value)
    {
        if (!value) Remove(id);
        else
        {
            int index = IndexOf(id);
            if (index < 0) index = Add(id);
            entries[index].Kind = kind;
            entries[index].Length = 0;
            entries[index].Resource = value;
            ResourceVersion++;
        }
    }

    private Span<float> Write(PropertyId id, ValueKind kind, int length)
    {
        Version++;
        if (IsGlobal && MaterialLayout.IsDeclared(id)) MaterialVersion++;
        int index = IndexOf(id);
        if (index < 0) index = Add(id);

        ref var entry = ref entries[index];
        if (entry.Capacity < length)
        {
            entry.Start = numbersUsed;
            entry.Capacity = length;
            numbersUsed += length;
            Grow(ref numbers, numbersUsed);
        }

        entry.Kind = kind;
        entry.Length = length;
        return numbers.AsSpan(entry.Start, length);
    }

    private int Add(PropertyId id)
    {
        Grow(ref ids, ++Count);
        Grow(ref entries, Count);
        ids[Count - 1] = id.Value;
        return Count - 1;
    }

    private int IndexOf(PropertyId id) => ids.AsSpan(0, Count).IndexOf(id.Value);

    private static void Grow<T>(ref T[] array, int needed)
    {
        if (needed > array.Length) Array.Resize(ref array, Math.Max(needed, array.Length * 2));
    }
}
