using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.Loader;

namespace Remendo.Core;

/// <summary>Puts patches in force. Every woven method asks at its start whether there is another one for it.</summary>
public static class PatchManager
{
    /// <summary>How to take back the patch of an assembly.</summary>
    private static readonly Dictionary<Assembly, Action> removers = [];

    private static readonly List<MethodInfo> genericMethods = [];
    private static readonly ConcurrentDictionary<(nint Patch, nint Caller, nint Type), nint> instances = [];

    /// <summary>Puts a patch in force, in place of the last one for the same assembly. Whoever calls has to know that it is genuine.</summary>
    /// <param name="checkNew">Whether to make sure that fields which the patch calls new are not there yet.</param>
    public static void Load(Stream stream, bool checkNew)
    {
        var patch = Patch.Read(stream);
        var map = FindMap(patch);
        var addresses = patch.Fixes.Select(fix =>
            map.GetField($"m{fix.MapId}", BindingFlags.Static | BindingFlags.NonPublic) ?? throw new InvalidDataException($"can not find id for {fix.MapId}")).ToArray();
        var machine = new VirtualMachine(patch, AssemblyLoadContext.GetLoadContext(map.Assembly)!, checkNew);
        lock (removers)
        {
            if (removers.Remove(map.Assembly, out var remove)) remove();
            removers[map.Assembly] = () => Array.ForEach(addresses, static address => address.SetValue(null, (nint)0));
            for (int i = 0; i < addresses.Length; i++) addresses[i].SetValue(null, AddressOf(machine.GetMethod(patch.Fixes[i].MethodId)));
        }
    }

    /// <summary>Whether a patch is for the game that runs.</summary>
    public static bool Fits(Stream stream)
    {
        try
        {
            FindMap(Patch.Read(stream));
            return true;
        }
        catch (Exception exception) when (exception is InvalidDataException or IOException)
        {
            return false;
        }
    }

    /// <summary>For the woven code of generic methods: gives the patched method for the types that the caller has now.</summary>
    public static nint Find(nint patch, RuntimeMethodHandle caller, RuntimeTypeHandle type)
    {
        var key = (patch, caller.Value, type.Value);
        if (instances.TryGetValue(key, out nint address)) return address;
        var method = MethodBase.GetMethodFromHandle(caller, type)!;
        Type[] types = [.. method.DeclaringType!.GetGenericArguments(), .. method.IsGenericMethod ? method.GetGenericArguments() : []];
        lock (genericMethods) return instances[key] = genericMethods[(int)patch - 1].MakeGenericMethod(types).MethodHandle.GetFunctionPointer();
    }

    private static Type FindMap(Patch patch) =>
        Type.GetType(patch.IdMap) ?? throw new InvalidDataException($"assembly may be not injected yet, cat find {patch.IdMap}");

    /// <summary>What woven code calls: an address, or the number of a generic method.</summary>
    private static nint AddressOf(MethodInfo method)
    {
        if (!method.IsGenericMethodDefinition) return method.MethodHandle.GetFunctionPointer();
        lock (genericMethods)
        {
            genericMethods.Add(method);
            return genericMethods.Count;
        }
    }
}
