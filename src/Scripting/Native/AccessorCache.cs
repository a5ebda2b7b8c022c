using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Remembers where the code behind a field or property is, by the names as Lua keeps them: each short text is there once.</summary>
internal sealed unsafe class AccessorCache : IDisposable
{
    private const int Size = 1024;

    public AccessorCache() => Address = (nint)NativeMemory.AllocZeroed(Size, (nuint)sizeof(Entry));

    /// <summary>The functions that use the cache have this at hand.</summary>
    public nint Address { get; }

    /// <summary>Where an accessor is, if it is known.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Entry* PlaceOf(nint cache, nint table, nint name) => (Entry*)cache + (((name >> 4) ^ (table >> 6)) & (Size - 1));

    public void Dispose() => NativeMemory.Free((void*)Address);

    public readonly record struct Entry(nint Table, nint Name, nint Address);
}
