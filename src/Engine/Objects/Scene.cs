namespace Engine.Objects;

/// <summary>A set of objects that come and go together.</summary>
public sealed class Scene
{
    private readonly List<GameObject> roots = [];

    internal Scene(string name) => Name = name;

    public string Name { get; }

    /// <summary>Where the scene's content came from; empty for one made in code.</summary>
    public string Path { get; internal set; } = "";

    /// <summary>True from just before the scene's first hook until it is unloaded.</summary>
    public bool IsLoaded { get; internal set; }

    /// <summary>How many scenes are at rest. There seldom is one, and then nobody has to look for his.</summary>
    internal static int Resting { get; private set; }

    /// <summary>Some of its objects still sleep, or are gone already: nothing in it goes on from frame to frame.</summary>
    internal bool IsAtRest
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Resting += value ? 1 : -1;
        }
    }

    /// <summary>The objects without a parent, in order.</summary>
    public IReadOnlyList<GameObject> Roots => roots;

    internal void AddRoot(GameObject root) => roots.Add(root);

    /// <summary>What came last often goes first.</summary>
    internal void RemoveRoot(GameObject root)
    {
        if (roots.Count > 0 && ReferenceEquals(roots[^1], root)) roots.RemoveAt(roots.Count - 1);
        else roots.Remove(root);
    }

    internal int IndexOfRoot(GameObject root) => roots.IndexOf(root);

    internal void MoveRoot(GameObject root, int index)
    {
        roots.Remove(root);
        roots.Insert(Math.Clamp(index, 0, roots.Count), root);
    }

    public override string ToString() => Name;
}
