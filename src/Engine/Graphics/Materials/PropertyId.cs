using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>A shader property name, interned as an integer for fast comparison.</summary>
/// <remarks>
/// Strings convert implicitly, so <c>material.SetFloat("_Cutoff", 0.5f)</c> works. Code that runs in every frame should keep the
/// ids.
/// </remarks>
public readonly record struct PropertyId(int Value)
{
    private static readonly ConcurrentDictionary<string, int> ids = new(StringComparer.Ordinal);
    private static readonly List<string> names = [""];

    public string Name
    {
        get
        {
            lock (names) return Value > 0 && Value < names.Count ? names[Value] : "";
        }
    }

    public static implicit operator PropertyId(string name) => new(ids.TryGetValue(name, out int known) ? known : Add(name));

    public override string ToString() => Name;

    private static int Add(string name)
    {
        lock (names)
        {
            if (ids.TryGetValue(name, out int known)) return known;
            names.Add(name);
            return ids[name] = names.Count - 1;
        }
    }
}
