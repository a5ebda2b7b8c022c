using System.Collections.Concurrent;

namespace Engine.Platform;

/// <summary>Records the names of the sounds, animations and effects that are played, so that a test can find those that never are.</summary>
[Exposed]
public static class PlayedContent
{
    private static readonly ConcurrentDictionary<string, bool> names = new();

    /// <summary>Whether names are recorded. Only tests need that.</summary>
    [Exposed] public static bool IsRecording { get; set; }

    /// <summary>The recorded names, separated by semicolons.</summary>
    [Exposed] public static string Names => string.Join(';', names.Keys);

    /// <param name="owner">The name of the object or asset that the content belongs to; empty if its own name is unique.</param>
    public static void Add(string owner, string name)
    {
        if (IsRecording) names.TryAdd(owner.Length > 0 ? $"{owner}/{name}" : name, true);
    }
}
