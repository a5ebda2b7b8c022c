using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Scripting.Native;

namespace Scripting;

/// <summary>The references that C# holds to tables and functions of one Lua state.</summary>
internal sealed class LuaReferences(LuaState state)
{
    private readonly Dictionary<nint, WeakGCHandle<LuaReference>> known = [];
    private readonly ConcurrentQueue<(nint Identity, int Key)> abandoned = new();

    /// <summary>Returns the reference to the table or function at a stack index: the existing one, or a new one.</summary>
    public T Get<T>(nint lua, int index) where T : LuaReference
    {
        nint identity = Lua.ToPointer(lua, index);
        if (!known.TryGetValue(identity, out var handle) || !handle.TryGetTarget(out var reference) || !reference.IsAlive)
        {
            ReleaseAbandoned();
            Lua.PushValue(lua, index);
            int key = Lua.Reference(lua, Lua.RegistryIndex);
            reference = typeof(T) == typeof(LuaTable) ? new LuaTable(state, identity, key) : new LuaFunction(state, identity, key);
            Forget(identity);
            known[identity] = new WeakGCHandle<LuaReference>(reference);
        }

        reference.AddHolder();
        return (T)reference;
    }

    /// <summary>Queues the registry entry of a reference for release. Thread-safe: called by finalizers, which can't use Lua.</summary>
    /// <param name="identity">The address of the table or function.</param>
    /// <param name="key">Its registry key.</param>
    public void Abandon(nint identity, int key)
    {
        if (state.IsOpen) abandoned.Enqueue((identity, key));
    }

    public void ReleaseAbandoned()
    {
        while (abandoned.TryDequeue(out var reference))
        {
            // The value may have been referenced again since.
            if (known.TryGetValue(reference.Identity, out var handle) && !(handle.TryGetTarget(out var target) && target.IsAlive)) Forget(reference.Identity);
            Lua.Release(state.Handle, Lua.RegistryIndex, reference.Key);
        }
    }

    public void Clear()
    {
        foreach (var handle in known.Values) handle.Dispose();
        known.Clear();
        abandoned.Clear();
    }

    private void Forget(nint identity)
    {
        if (known.Remove(identity, out var handle)) handle.Dispose();
    }
}
