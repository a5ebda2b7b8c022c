using System.Runtime.InteropServices;
using Scripting.Binding;
using Scripting.Native;

namespace Scripting;

/// <summary>The table of C# objects that Lua refers to. Each object has one handle in Lua (userdata), which contains its slot in the table.</summary>
public sealed unsafe class LuaObjects
{
    private readonly LuaState state;
    private readonly Dictionary<object, int> slotOf = new(ReferenceEqualityComparer.Instance);
    private readonly Stack<int> free = new();

    /// <summary>Registry key of the weak Lua table that maps slots to handles.</summary>
    private readonly int handles;

    private GCHandle<object?>[] slots = new GCHandle<object?>[1024];

    internal LuaObjects(LuaState state)
    {
        this.state = state;
        handles = WeakTable.Create(state.Handle, "v");
    }

    /// <summary>One more than the highest slot in use so far. Slot 0 is never used.</summary>
    public int Count { get; private set; } = 1;

    /// <summary>The object in a slot; null when the slot is free or its object was released.</summary>
    public object? this[int slot] => slot > 0 && slot < Count && slots[slot].IsAllocated ? slots[slot].Target : null;

    /// <summary>The objects that have a handle in Lua, with their slots.</summary>
    public IReadOnlyDictionary<object, int> Held => slotOf;

    /// <summary>Releases an object that Lua still has a handle of. From then on scripts see it as destroyed.</summary>
    public void Release(int slot)
    {
        if (this[slot] is not { } target) return;
        slotOf.Remove(target);
        slots[slot].Target = null;
    }

    /// <summary>Pushes a value whose type is known only at run time; nil for a destroyed object.</summary>
    internal void Push(nint lua, object? value)
    {
        if (value is null or EngineObject { IsDestroyed: true }) Lua.PushNil(lua);
        else if (!slotOf.TryGetValue(value, out int slot)) PushNew(lua, value);
        else if (!PushHandle(lua, slot)) CreateHandle(lua, value);
    }

    /// <summary>Pushes the existing handle of an object; false when there is none.</summary>
    internal bool TryPushHandle(nint lua, object target) => slotOf.TryGetValue(target, out int slot) && PushHandle(lua, slot);

    /// <summary>Frees the slot of a handle that Lua has collected.</summary>
    internal void Free(int slot)
    {
        // The object may have a new handle already, created when the old one was unreachable but not yet collected.
        if (slots[slot].Target is { } target && slotOf.TryGetValue(target, out int current) && current == slot) slotOf.Remove(target);
        slots[slot].Dispose();
        free.Push(slot);
    }

    internal void Clear()
    {
        foreach (ref var slot in slots.AsSpan(0, Count)) slot.Dispose();
        slotOf.Clear();
        Count = 1;
    }

    private void PushNew(nint lua, object value)
    {
        switch (value)
        {
            case string text: Texts.Push(lua, text); break;
            case bool flag: Lua.PushBoolean(lua, flag ? 1 : 0); break;
            case float number: Lua.PushNumber(lua, number); break;
            case double number: Lua.PushNumber(lua, number); break;
            case nint address: Lua.PushPointer(lua, (void*)address); break;
            case byte[] bytes: Texts.Push(lua, bytes); break;
            case LuaReference reference: reference.Push(lua); break;
            case Type type: state.Types.PushClass(lua, type); break;
            case ValueType when Integers.TryWiden(value, out long integer): Lua.PushInteger(lua, integer); break;
            default: CreateHandle(lua, value); break;
        }
    }

    /// <summary>Pushes the handle in a slot. False when the handle is unreachable in Lua, but its finalizer hasn't run yet.</summary>
    private bool PushHandle(nint lua, int slot)
    {
        Lua.RawGetAt(lua, Lua.RegistryIndex, handles);
        if (Lua.RawGetAt(lua, -1, slot) == LuaType.Nil)
        {
            Lua.Pop(lua, 2);
            return false;
        }

        Lua.Rotate(lua, -2, 1);
        Lua.Pop(lua, 1);
        return true;
    }

    private void CreateHandle(nint lua, object value)
    {
        int slot = Add(value);
        var handle = (Handle*)Lua.NewUserData(lua, sizeof(Handle), 0);
        *handle = Handle.Of(slot, slots[slot]);
        state.Types.PushMetatable(lua, value.GetType());
        Lua.SetMetatable(lua, -2);

        Lua.RawGetAt(lua, Lua.RegistryIndex, handles);
        Lua.PushValue(lua, -2);
        Lua.RawSetAt(lua, -2, slot);
        Lua.Pop(lua, 1);
    }

    private int Add(object value)
    {
        if (!free.TryPop(out int slot))
        {
            slot = Count++;
            if (slot == slots.Length) Array.Resize(ref slots, slots.Length * 2);
        }

        slots[slot] = new GCHandle<object?>(value);
        slotOf[value] = slot;
        return slot;
    }
}
