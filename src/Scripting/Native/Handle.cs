namespace Scripting.Native;

/// <summary>What a value of C# looks like in Lua: an object is its slot in the object table, a struct follows in place.</summary>
internal struct Handle
{
    /// <summary>0 for an object, else the number of the struct's type.</summary>
    public int Kind;
    public int Slot;
}
