namespace Scripting;

/// <summary>Lets scripts read a range of native memory by its address until this is disposed. Then the previous range applies again.</summary>
public readonly unsafe struct MappedMemory : IDisposable
{
    private readonly LuaState? state;
    private readonly Range before;

    internal MappedMemory(LuaState state, nint start, int size)
    {
        this.state = state;
        before = state.Mapped;
        state.Mapped = new Range(start, size);
    }

    public void Dispose() => state?.Mapped = before;

    internal readonly record struct Range(nint Start, int Size)
    {
        /// <summary>Returns a part of the mapped memory. Throws when the part is outside of it.</summary>
        public ReadOnlySpan<byte> Slice(nint address, long size)
        {
            long offset = address - Start;
            return offset >= 0 && size >= 0 && size <= Size - offset
                ? new ReadOnlySpan<byte>((void*)address, (int)size)
                : throw new InvalidDataException("its memory is not mapped for scripts");
        }
    }
}
