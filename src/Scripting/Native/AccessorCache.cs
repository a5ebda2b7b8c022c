using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Caches the addresses of getters and setters, keyed by table and interned name: Lua stores each short string only once.</summary>
internal sealed unsafe class AccessorCache : IDisposable
{
    private const int Size = 1024;

    public AccessorCache() => Address = (nint)NativeMemory.AllocZeroed(Size, (nuint)sizeof(Entry));

    /// <summary>The address of the entries: an upvalue of the functions that use the cache.</summary>
    public nint Address { get; }

    /// <summary>Returns the entry for a table and a name. It may hold another accessor, so compare its keys.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Entry* FindEntry(nint cache, nint table, nint name) => (Entry*)cache + (((name >> 4) ^ (table >> 6)) & (Size - 1));

    public void Dispose() => NativeMemory.Free((void*)Address);

    public readonly record struct Entry(nint Table, nint Name, nint Address);
}
