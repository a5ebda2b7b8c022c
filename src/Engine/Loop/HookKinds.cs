/*
 * Finds out by reflection which hooks a behaviour type overrides and caches the result with its
 * order per type. FrameHooks asks Of for the table, adds a behaviour only to the lists whose kind
 * the table has, and uses the same table to remove it.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Loop;

/// <summary>The hooks that a behaviour type overrides. Determined once per type, so that empty hooks are never called.</summary>
[Flags]
internal enum HookKinds
{
    None = 0,
    FirstFrame = 1,
    FixedStep = 2,
    Frame = 4,
    LateFrame = 8,
    Gui = 16,
    AppFocus = 32,
    AppPause = 64,
    AppQuit = 128,
    /// <summary>
    /// Shared by OnVisible and OnInvisible: overriding either sets it.
    /// </summary>
    Visibility = 256,
}

/// <summary>The overridden hooks of a behaviour type, and its execution order: lower ones run first.</summary>
internal sealed record HookTable(HookKinds Kinds, int Order)
{
    private static readonly ConcurrentDictionary<Type, HookTable> tables = new();

    private static readonly (string Method, HookKinds Kind)[] hooks =
    [
        (nameof(Behaviour.OnFirstFrame), HookKinds.FirstFrame),
        (nameof(Behaviour.OnFixedStep), HookKinds.FixedStep),
        (nameof(Behaviour.OnFrame), HookKinds.Frame),
        (nameof(Behaviour.OnLateFrame), HookKinds.LateFrame),
        (nameof(Behaviour.OnGui), HookKinds.Gui),
        (nameof(Behaviour.OnAppFocus), HookKinds.AppFocus),
        (nameof(Behaviour.OnAppPause), HookKinds.AppPause),
        (nameof(Behaviour.OnAppQuit), HookKinds.AppQuit),
        (nameof(Behaviour.OnVisible), HookKinds.Visibility),
        (nameof(Behaviour.OnInvisible), HookKinds.Visibility),
    ];

    public static HookTable Of(Type type) => tables.GetOrAdd(type, Read);

    /// <summary>
    /// For a combination of kinds, one match is enough.
    /// </summary>
    public bool Has(HookKinds kind) => (Kinds & kind) != 0;

    private static HookTable Read(Type type)
    {
        var kinds = HookKinds.None;
        foreach (var (method, kind) in hooks)
            if (Overrides(type, method)) kinds |= kind;
        return new HookTable(kinds, type.GetCustomAttribute<FrameOrderAttribute>(inherit: true)?.Order ?? 0);
    }

    private static bool Overrides(Type type, string method)
    {
        // Each level is searched on its own, so a hook overridden in a class between the type and
        // Behaviour counts too.
        for (var at = type; at is not null && at != typeof(Behaviour); at = at.BaseType)
        {
            var found = at.GetMember(method, MemberTypes.Method,
                BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly);
            // The base definition leads back to the first virtual declaration. A method of the
            // same name that a subclass introduces itself leads to that subclass and isn't
            // counted.
            if (found.Any(member => ((MethodInfo)member).GetBaseDefinition().DeclaringType == typeof(Behaviour))) return true;
        }

        return false;
    }
}
