using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Remembers where the code behind a field or property is, by the names as Lua keeps them: each short text is there once.</summary>
internal static unsafe class AccessorCache
{
    private const int Size = 1024;
    private static readonly Entry* entries = (Entry*)NativeMemory.AllocZeroed(Size, (nuint)sizeof(Entry));

    /// <summary>Where the accessor is, if it is known.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Entry* PlaceOf(nint table, nint name) => entries + (((name >> 4) ^ (table >> 6)) & (Size - 1));

    /// <summary>Lua's addresses are used again after a state has closed.</summary>
    public static void Clear() => NativeMemory.Clear(entries, (nuint)(Size * sizeof(Entry)));

    public readonly record struct Entry(nint Table, nint Name, nint Address);
}
