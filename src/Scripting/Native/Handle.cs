using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>What a value of C# looks like in Lua: an object is a number in the object table, a struct lies there itself.</summary>
internal unsafe struct Handle
{
    public const int HeaderSize = 2 * sizeof(int);

    private static readonly GCHandle<object?> nothing = new(null);

    /// <summary>0 for an object, else the number of the struct's type.</summary>
    public int Kind;

    /// <summary>An object's place in the object table.</summary>
    public int Slot;

    private nint data;

    /// <summary>The object; null once it is released.</summary>
    public readonly object? Target => GCHandle<object?>.FromIntPtr(data).Target;

    /// <summary>Whether there was an object, and is no more.</summary>
    public readonly bool IsGone => Kind == 0 && Target is null or EngineObject { IsDestroyed: true };

    /// <summary>Where the struct lies.</summary>
    public readonly void* Data => Unsafe.AsPointer(ref Unsafe.AsRef(in data));

    /// <summary>What stays when the object's place was given up: other finalizers of Lua may still look at it.</summary>
    public static Handle OfNothing => Of(0, nothing);

    /// <summary>What stands on the stack for an object or a struct; null for anything else.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Handle* At(nint lua, int place)
    {
        if (!Frame.IsKnown) return Lua.TypeOf(lua, place) == LuaType.UserData ? (Handle*)Lua.ToUserData(lua, place) : null;
        return Frame.TryArgument(lua, place, Frame.Tag.UserData, out var argument) ? argument->UserData->Handle : null;
    }

    public static Handle Of(int slot, GCHandle<object?> target) => new() { Slot = slot, data = GCHandle<object?>.ToIntPtr(target) };
}
