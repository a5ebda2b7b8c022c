using System.Collections.Concurrent;

namespace Engine.Platform;

/// <summary>Logs look-ups by name that find nothing. The same failed look-up is logged once, so that callers may report it in each frame.</summary>
public static class MissingNames
{
    private static readonly ConcurrentDictionary<(string Kind, string Name, string Owner), bool> reported = new();

    /// <summary>Logs a warning like: The animation state "run" is missing in "Mite".</summary>
    /// <param name="kind">What was looked up, such as "animation state".</param>
    /// <param name="owner">The name of the object, asset or table that lacks the name.</param>
    public static void Report(string kind, string name, string owner)
    {
        if (reported.TryAdd((kind, name, owner), true)) Log.Warning($"The {kind} \"{name}\" is missing in \"{owner}\".");
    }

    /// <summary>Forgets the reports, so that each failed look-up is logged again.</summary>
    internal static void Clear() => reported.Clear();
}
