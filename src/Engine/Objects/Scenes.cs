namespace Engine.Objects;

/// <summary>The loaded scenes, and searches across all of them.</summary>
public static class Scenes
{
    private static readonly List<Scene> loaded = [];

    /// <summary>The scene for objects that survive scene changes. Never part of <see cref="Loaded"/>.</summary>
    public static Scene Lasting { get; private set; } = new("Lasting") { IsLoaded = true };

    /// <summary>The scene that receives new objects, and whose fog and ambient light are used; <see cref="Lasting"/> while none is loaded.</summary>
    public static Scene Active
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            ActiveChanged?.Invoke();
        }
    } = Lasting;

    public static event Action? ActiveChanged;

    public static IReadOnlyList<Scene> Loaded => loaded;

    /// <summary>Creates an empty scene beside the loaded ones. It becomes the active one if it is the only one.</summary>
    public static Scene Create(string name)
    {
        var scene = new Scene(name);
        Add(scene);
        return scene;
    }

    public static Scene? Get(string name)
    {
        foreach (var scene in loaded)
            if (string.Equals(scene.Name, name, StringComparison.OrdinalIgnoreCase)) return scene;
        return null;
    }

    public static void SetActive(Scene scene)
    {
        if (!scene.IsLoaded) throw new InvalidOperationException($"The scene {scene.Name} is not loaded and can't become the active one.");
        Active = scene;
    }

    /// <summary>
    /// Returns any component of a class or interface on an active object in <see cref="Loaded"/> or <see cref="Lasting"/>, or
    /// null.
    /// </summary>
    public static T? FindComponent<T>() where T : class
    {
        foreach (var scene in loaded)
            if (FindComponentIn<T>(scene) is { } found) return found;
        return FindComponentIn<T>(Lasting);
    }

    /// <summary>Moves a root object and its descendants into another scene. Throws if the object has a parent.</summary>
    public static void Move(GameObject root, Scene scene)
    {
        if (root.Transform.Parent is not null) throw new ArgumentException($"{root.Name} has a parent; only root objects move between scenes.");
        if (root.Scene == scene) return;
        root.Scene?.RemoveRoot(root);
        root.Enter(scene);
    }

    /// <summary>Destroys all objects of a scene and unloads it. If it was the active one, the scene loaded last takes its place.</summary>
    public static void Destroy(Scene scene)
    {
        // Two passes: objects that destruction hooks create are destroyed too. Objects that they move to another scene are kept.
        for (int pass = 0; pass < 2; pass++)
            foreach (var root in scene.Roots.ToArray())
                if (root.Scene == scene) EngineObject.DestroyNow(root);
        scene.IsLoaded = scene.IsSuspended = false;
        loaded.Remove(scene);
        if (Active == scene) Active = loaded.Count > 0 ? loaded[^1] : Lasting;
    }

    internal static void Add(Scene scene)
    {
        loaded.Add(scene);
        scene.IsLoaded = true;
        if (Active == Lasting) Active = scene;
    }

    /// <summary>Destroys all loaded scenes, then <see cref="Lasting"/>, which an empty scene replaces.</summary>
    internal static void DestroyAll()
    {
        while (loaded.Count > 0) Destroy(loaded[^1]);
        Destroy(Lasting);
        Lasting = new Scene("Lasting") { IsLoaded = true };
        Active = Lasting;
    }

    private static T? FindComponentIn<T>(Scene scene) where T : class
    {
        foreach (var root in scene.Roots)
            if (root.GetComponentInChildren<T>() is { } found) return found;
        return null;
    }

    internal static GameObject? Find(string nameOrPath)
    {
        int slash = nameOrPath.IndexOf('/');
        if (slash < 0) return FindFirst(nameOrPath, static (at, name) => at.Name == name);

        string first = nameOrPath[..slash];
        string rest = nameOrPath[(slash + 1)..];
        return FindFirst((first, rest), static (at, path) =>
            at.Name == path.first && at.Transform.Find(path.rest) is { GameObject.ActiveInHierarchy: true })
            is { } start ? start.Transform.Find(rest)!.GameObject : null;
    }

    internal static GameObject? FindWithTag(string tag, List<GameObject>? all) =>
        FindFirst((tag, all), static (at, query) =>
        {
            if (at.Tag != query.tag) return false;
            query.all?.Add(at);
            return query.all is null;
        });

    private static GameObject? FindFirst<T>(T query, Func<GameObject, T, bool> matches)
    {
        foreach (var scene in loaded)
            if (FindBelow(scene.Roots, query, matches) is { } found) return found;
        return FindBelow(Lasting.Roots, query, matches);
    }

    private static GameObject? FindBelow<T>(IReadOnlyList<GameObject> roots, T query, Func<GameObject, T, bool> matches)
    {
        for (int i = 0; i < roots.Count; i++)
            if (FindIn(roots[i], query, matches) is { } found) return found;
        return null;
    }

    private static GameObject? FindIn<T>(GameObject at, T query, Func<GameObject, T, bool> matches)
    {
        if (!at.ActiveInHierarchy) return null;
        if (matches(at, query)) return at;
        for (int i = 0; i < at.Transform.ChildCount; i++)
            if (FindIn(at.Transform.GetChild(i).GameObject, query, matches) is { } found) return found;
        return null;
    }
}
