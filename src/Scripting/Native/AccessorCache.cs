using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Caches the addresses of getters and setters by table and name.</summary>
/// <remarks>Names are compared by address, since Lua stores each short string only once.</remarks>
internal sealed unsafe class AccessorCache : IDisposable
{
    private const int Size = 1024;

    public AccessorCache() => Address = (nint)NativeMemory.AllocZeroed(Size, (nuint)sizeof(Entry));

    /// <summary>The address of the entries: an upvalue of the functions that use the cache.</summary>
    public nint Address { get; }

    /// <summary>Returns the entry in which an accessor would be cached. It may contain another one, so the caller must compare the keys.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Entry* FindEntry(nint cache, nint table, nint name) => (Entry*)cache + (((name >> 4) ^ (table >> 6)) & (Size - 1));

    public void Dispose() => NativeMemory.Free((void*)Address);

    public readonly record struct Entry(nint Table, nint Name, nint Address);
}
