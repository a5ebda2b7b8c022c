using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>The content of the Lua userdata for a C# value: an object's slot and GC handle, or the data of a struct.</summary>
internal unsafe struct Handle
{
    public const int HeaderSize = 2 * sizeof(int);

    private static readonly GCHandle<object?> nothing = new(null);

    /// <summary>0 for an object, else the number of the <see cref="Binding.StructType"/>.</summary>
    public int Kind;

    /// <summary>The slot of the object in <see cref="LuaObjects"/>.</summary>
    public int Slot;

    private nint data;

    /// <summary>The C# object to which the handle refers; null once it is released.</summary>
    public readonly object? Target => GCHandle<object?>.FromIntPtr(data).Target;

    /// <summary>Whether the C# object to which the handle refers was destroyed or released.</summary>
    public readonly bool IsGone => Kind == 0 && Target is null or EngineObject { IsDestroyed: true };

    /// <summary>The address of the struct's data in this handle.</summary>
    public readonly void* Data => Unsafe.AsPointer(ref Unsafe.AsRef(in data));

    /// <summary>
    /// A handle without an object. It replaces a handle finalized by Lua's garbage collector, since finalizers of other objects may still read it.
    /// </summary>
    public static Handle Empty => Of(0, nothing);

    /// <summary>Returns the handle at a positive index of the stack; null when the value there is neither an object nor a struct.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Handle* At(nint lua, int place)
    {
        if (!Frame.IsKnown) return Lua.TypeOf(lua, place) == LuaType.UserData ? (Handle*)Lua.ToUserData(lua, place) : null;
        return Frame.TryArgument(lua, place, Frame.Tag.UserData, out var argument) ? argument->UserData->Handle : null;
    }

    public static Handle Of(int slot, GCHandle<object?> target) => new() { Slot = slot, data = GCHandle<object?>.ToIntPtr(target) };
}
