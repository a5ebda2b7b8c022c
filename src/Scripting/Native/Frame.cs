using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Direct access to Lua's memory: the stack of a call, and tables.</summary>
/// <remarks>
/// The C interface takes a native call for each value. That is too slow for the few accesses that every call between Lua and C# needs, so
/// these use the memory directly, in the layout of the Lua release that ships with the program. With any other release,
/// <see cref="IsKnown"/> is false, and everything uses the C interface.
///
/// Only <see cref="TryArgument"/> validates its input; the other members document who may use them. Scripts can call the functions behind
/// <see cref="Binding.Entries.Call"/> with any arguments. The other <see cref="Binding.Entries"/> are called by Lua alone, since their
/// metatables are protected.
/// </remarks>
internal static unsafe class Frame
{
    private const string KnownRelease = "Lua 5.4.9 ";

    /// <summary>Whether the memory layout of this Lua release is known. A constant for the JIT compiler.</summary>
    public static readonly bool IsKnown = nint.Size == 8
        && Marshal.PtrToStringUTF8(NativeLibrary.GetExport(StandardLibraries.Library, "lua_ident"))!.Contains(KnownRelease);

    /// <summary>Finds an argument by its index. False if it is missing or has another type: scripts may pass anything.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool TryArgument(nint lua, int place, Tag tag, out Value* value)
    {
        var thread = (Thread*)lua;
        value = thread->Call->Function + place;
        return value->Tag == tag && value < thread->Top;
    }

    /// <summary>The upvalues of the running function. Not for <see cref="Binding.Entries.Free"/>, the only C# function without any.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Value* Upvalues(nint lua) => ((Thread*)lua)->Call->Function->Closure->Upvalues;

    /// <summary>
    /// The address of the member name that is looked up, which is the key in <see cref="AccessorCache"/>. Must not be dereferenced: a script may
    /// look up a number, for example. Only for functions that scripts can't call.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static nint Name(nint lua) => ((Thread*)lua)->Call->Function[2].Address;

    /// <summary>Whether the member name in a look-up is a short, interned string. Only for functions that scripts can't call.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool HasShortName(nint lua) => ((Thread*)lua)->Call->Function[2].Tag == Tag.ShortText;

    /// <summary>Pushes a result with its tag, and returns it to be filled. Only for functions with few results: Lua reserves space for twenty.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Value* Push(nint lua, Tag tag)
    {
        var value = ((Thread*)lua)->Top++;
        value->Tag = tag;
        return value;
    }

    /// <summary>Pushes a copy of a value that Lua keeps alive. The caller has checked the space on the stack.</summary>
    public static void PushCopy(nint lua, in Value value) => *((Thread*)lua)->Top++ = value;

    /// <summary>The value on top of the stack, which the caller has just pushed.</summary>
    public static Value* Last(nint lua) => ((Thread*)lua)->Top - 1;

    /// <summary>Whether a number of values can be pushed without growing the stack.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool HasRoom(nint lua, int count) => ((Thread*)lua)->Call->Top - ((Thread*)lua)->Top >= count;

    /// <summary>
    /// Returns the value whose field or property a script reads: an object, or a table that inherits from one. Null when a native function reads
    /// it. Lua passes only the object's method table, so the value is found through the script's current instruction. Only for
    /// <see cref="Binding.Entries.GetValue"/>, which scripts can't call as a function.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Value* FindReadObject(nint lua)
    {
        var caller = ((Thread*)lua)->Call->Previous;
        if (caller->Function->Tag != Tag.LuaFunction) return null;

        uint instruction = caller->NextInstruction[-1];
        uint operand = (instruction >> 16) & 0xFF;
        return (instruction & 0x7F) == GetFromUpvalue
            ? ((UpvalueData**)caller->Function->Closure->Upvalues)[operand]->Value
            : caller->Function + 1 + operand;
    }

    /// <summary>Returns a table's own field by an interned name; null when there is none. The caller keeps the table and the name alive.</summary>
    public static Value* Field(TableData* table, nint name)
    {
        var node = table->Nodes + (((TextData*)name)->Hash & ((1 << table->SizeOfNodes) - 1));
        while (node->Name != name || node->NameTag != Tag.ShortText)
        {
            if (node->Next == 0) return null;
            node += node->Next;
        }

        return ((int)node->Value.Tag & KindOfTag) == 0 ? null : &node->Value;
    }

    /// <summary>Whether a Lua thread is running a script or a function of Lua's library, which can raise an error at any time.</summary>
    /// <remarks>
    /// Only for <see cref="Memory"/>. It recognizes C# functions by their upvalues: all that allocate have some, but few library functions do.
    /// </remarks>
    public static bool IsScript(nint lua) => lua != 0 && ((Thread*)lua)->Call->Function->Tag is Tag.LuaFunction or Tag.PlainFunction;

    /// <summary>
    /// Enables hooks where Lua disables them: during finalizers, and while an error that a hook raised is handled. Only for
    /// <see cref="StackSampler"/>, from any thread.
    /// </summary>
    public static void AllowHooks(nint lua) => ((Thread*)lua)->AllowsHooks = 1;

    private const uint GetFromUpvalue = 11;

    /// <summary>Mask for the type in a tag, without its variant: nil has several.</summary>
    private const int KindOfTag = 0x0F;

    /// <summary>A Lua value with its tag, whose lower four bits are the type.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 16)]
    public struct Value
    {
        [FieldOffset(0)] public double Number;
        [FieldOffset(0)] public long Integer;
        [FieldOffset(0)] public nint Address;
        [FieldOffset(0)] public ClosureData* Closure;
        [FieldOffset(0)] public UserData* UserData;
        [FieldOffset(0)] public TableData* Table;
        [FieldOffset(8)] public Tag Tag;
    }

    public enum Tag : byte
    {
        False = 0x01,
        Pointer = 0x02,
        Integer = 0x03,
        True = 0x11,
        Float = 0x13,
        PlainFunction = 0x16,
        ShortText = 0x44,
        Table = 0x45,
        LuaFunction = 0x46,
        UserData = 0x47,
    }

    [StructLayout(LayoutKind.Explicit)]
    public struct ClosureData
    {
        [FieldOffset(32)] private Value first;

        public Value* Upvalues => (Value*)Unsafe.AsPointer(ref first);
    }

    [StructLayout(LayoutKind.Explicit)]
    public struct UserData
    {
        [FieldOffset(32)] private Handle handle;

        public Handle* Handle => (Handle*)Unsafe.AsPointer(ref handle);
    }

    [StructLayout(LayoutKind.Explicit)]
    public struct TableData
    {
        /// <summary>The binary logarithm of the size of the table's hash part.</summary>
        [FieldOffset(11)] public byte SizeOfNodes;
        [FieldOffset(24)] public Node* Nodes;
        [FieldOffset(40)] public TableData* Metatable;
    }

    /// <summary>An entry in the hash part of a table. Entries whose keys collide are linked.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 24)]
    public struct Node
    {
        [FieldOffset(0)] public Value Value;
        [FieldOffset(9)] public Tag NameTag;
        [FieldOffset(12)] public int Next;
        [FieldOffset(16)] public nint Name;
    }

    [StructLayout(LayoutKind.Explicit)]
    private struct TextData
    {
        [FieldOffset(12)] public uint Hash;
    }

    [StructLayout(LayoutKind.Explicit)]
    private struct UpvalueData
    {
        [FieldOffset(16)] public Value* Value;
    }

    [StructLayout(LayoutKind.Explicit)]
    private struct Thread
    {
        [FieldOffset(11)] public byte AllowsHooks;
        [FieldOffset(16)] public Value* Top;
        [FieldOffset(32)] public CallData* Call;
    }

    [StructLayout(LayoutKind.Explicit)]
    private struct CallData
    {
        [FieldOffset(0)] public Value* Function;
        [FieldOffset(8)] public Value* Top;
        [FieldOffset(16)] public CallData* Previous;
        [FieldOffset(32)] public uint* NextInstruction;
    }
}
