using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.Loader;

namespace Remendo.Core;

/// <summary>Applies patches to the running game. Each woven method checks at its start whether a patch replaces it.</summary>
public static class PatchManager
{
    /// <summary>Actions that remove the active patch of each assembly.</summary>
    private static readonly Dictionary<Assembly, Action> removers = [];

    private static readonly List<MethodInfo> genericMethods = [];
    private static readonly ConcurrentDictionary<(nint Patch, nint Caller, nint Type), nint> instances = [];

    /// <summary>Applies a patch, and removes the previous one of the same assembly. The caller must have verified its signature.</summary>
    /// <param name="checkNew">Whether to fail when a field that the patch adds exists already.</param>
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

    /// <summary>Whether a patch was made for the running build. False for a damaged one.</summary>
    public static bool Fits(Stream stream)
    {
        try
        {
            FindMap(Patch.Read(stream));
            return true;
        }
        catch (Exception exception) when (exception is InvalidDataException or IOException or FormatException)
        {
            return false;
        }
    }

    /// <summary>Returns the address of the generic method that replaces the caller, for the caller's type arguments. Called by woven code.</summary>
    /// <param name="patch">The number of the replacing method, from <see cref="AddressOf"/>.</param>
    /// <param name="type">The type that declares the caller.</param>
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

    /// <summary>Returns the address of a replacing method; for a generic one, the number that woven code passes to <see cref="Find"/>.</summary>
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
