namespace Engine.Objects;

/// <summary>A set of objects that are loaded and unloaded together.</summary>
public sealed class Scene
{
    private readonly List<GameObject> roots = [];

    internal Scene(string name) => Name = name;

    public string Name { get; }

    /// <summary>The name of the bundle that contains the scene; empty if the scene was created in code.</summary>
    public string Path { get; internal set; } = "";

    /// <summary>Whether the scene is loaded: true from just before its first hook until it is unloaded.</summary>
    public bool IsLoaded { get; internal set; }

    /// <summary>The number of suspended scenes. While it is 0, as usual, behaviours needn't check their own scene.</summary>
    internal static int SuspendedCount { get; private set; }

    /// <summary>
    /// Whether the scene is being activated or unloaded over several frames. Meanwhile its frame hooks, waiting routines and delayed calls don't run.
    /// </summary>
    internal bool IsSuspended
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            SuspendedCount += value ? 1 : -1;
        }
    }

    /// <summary>The objects without a parent, in the order of their <see cref="Transform.SiblingIndex"/>.</summary>
    public IReadOnlyList<GameObject> Roots => roots;

    internal void AddRoot(GameObject root) => roots.Add(root);

    /// <summary>Removes an object from the roots. Checks the end first: the objects added last are often removed first.</summary>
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
