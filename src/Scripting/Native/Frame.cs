using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Reads and writes the stack of a call, and reads tables, where Lua keeps them.</summary>
/// <remarks>
/// The C interface takes a call for every value, and together these cost more than the crossing itself. So the few
/// accesses that every crossing needs go to memory, in the layout of the release that ships with the program. With any
/// other release <see cref="IsKnown"/> is false, and everything takes the long way.
///
/// Nothing here checks what it is told, so each entry names who may use it. Scripts can call the functions behind
/// <see cref="Binding.Entries.Call"/>, with anything. Those behind the other <see cref="Binding.Entries"/> stand in metatables, which
/// are shut, and are called by Lua alone.
/// </remarks>
internal static unsafe class Frame
{
    private const string KnownRelease = "Lua 5.4.9 ";

    /// <summary>A constant to the compiler, which leaves out the way not taken.</summary>
    public static readonly bool IsKnown = nint.Size == 8
        && Marshal.PtrToStringUTF8(NativeLibrary.GetExport(StandardLibraries.Library, "lua_ident"))!.Contains(KnownRelease);

    /// <summary>Finds the argument at a place if it is there and has the tag. For all functions: it trusts no script.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool TryArgument(nint lua, int place, Tag tag, out Value* value)
    {
        var thread = (Thread*)lua;
        value = thread->Call->Function + place;
        return value->Tag == tag && value < thread->Top;
    }

    /// <summary>What the running function has at hand. For functions of C# that were pushed with upvalues: all but <see cref="Binding.Entries.Free"/>.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Value* Upvalues(nint lua) => ((Thread*)lua)->Call->Function->Closure->Upvalues;

    /// <summary>The name that a look-up asks for, as Lua knows it. For those that Lua alone calls. It is only compared, never followed.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static nint Name(nint lua) => ((Thread*)lua)->Call->Function[2].Address;

    /// <summary>Whether that name is one of the texts that Lua keeps only once. For the same.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool HasShortName(nint lua) => ((Thread*)lua)->Call->Function[2].Tag == Tag.ShortText;

    /// <summary>Makes room on the stack for a result. For functions that return few: each has room for twenty.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Value* Push(nint lua, Tag tag)
    {
        var value = ((Thread*)lua)->Top++;
        value->Tag = tag;
        return value;
    }

    /// <summary>Pushes a value that Lua still has. For those that made sure of the room.</summary>
    public static void PushCopy(nint lua, Value* value) => *((Thread*)lua)->Top++ = *value;

    /// <summary>The value on top of the stack. For those that have just pushed one.</summary>
    public static Value* Last(nint lua) => ((Thread*)lua)->Top - 1;

    /// <summary>Whether so many values can be pushed without asking Lua for more room. For everybody.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static bool HasRoom(nint lua, int count) => ((Thread*)lua)->Call->Top - ((Thread*)lua)->Top >= count;

    /// <summary>
    /// A missed look-up goes from an object to the table of its methods, and from there to the function that finds fields
    /// and properties, which Lua then tells of the table only. This is what the script itself looked in: the instruction
    /// has it. Null when no script did. For <see cref="Binding.Entries.GetValue"/> alone: had a script called that as a function, the
    /// instruction would mean something else.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static Value* FindAsked(nint lua)
    {
        var caller = ((Thread*)lua)->Call->Previous;
        if (caller->Function->Tag != Tag.LuaFunction) return null;

        uint instruction = caller->NextInstruction[-1];
        uint operand = (instruction >> 16) & 0xFF;
        return (instruction & 0x7F) == GetFromUpvalue
            ? ((UpvalueData**)caller->Function->Closure->Upvalues)[operand]->Value
            : caller->Function + 1 + operand;
    }

    /// <summary>What a table itself has for a short name; null for nothing. For those who have both from Lua, and keep them alive.</summary>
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

    /// <summary>Whether a thread is in a script or in a function of Lua's own, which errors may leave at any time. Those of C# have upvalues. For <see cref="Memory"/>.</summary>
    public static bool IsScript(nint lua) => lua != 0 && ((Thread*)lua)->Call->Function->Tag is Tag.LuaFunction or Tag.PlainFunction;

    /// <summary>Lets hooks interrupt finalizers and handlers of errors too, which Lua spares. For <see cref="Whereabouts"/>, from any thread.</summary>
    public static void AllowHooks(nint lua) => ((Thread*)lua)->AllowsHooks = 1;

    private const uint GetFromUpvalue = 11;

    /// <summary>Nothing at all has several tags, but one kind.</summary>
    private const int KindOfTag = 0x0F;

    /// <summary>A value of Lua. Its kind is the lower half of the tag.</summary>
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
        /// <summary>As a power of two.</summary>
        [FieldOffset(11)] public byte SizeOfNodes;
        [FieldOffset(24)] public Node* Nodes;
        [FieldOffset(40)] public TableData* Metatable;
    }

    /// <summary>A field. Those whose names fall on one place follow one another.</summary>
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
