using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>The name of a shader value as a number: looked up once, compared and stored at no cost.</summary>
/// <remarks>Texts convert by themselves, so <c>material.SetFloat("_Cutoff", 0.5f)</c> works; what runs every frame keeps its ids.</remarks>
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
