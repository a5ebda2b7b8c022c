namespace Engine.Objects;

/// <summary>Finds all existing engine objects of a type, for the developer tools. Keeps only weak references.</summary>
/// <remarks>
/// Assets are registered when they are created. Game objects and components are not, to keep their creation fast: they are
/// found through their scenes and templates.
/// </remarks>
public static class LiveObjects
{
    private static readonly Dictionary<Type, Listing> listings = [];

    /// <summary>Appends all existing objects of a class and its derived classes.</summary>
    public static void Collect<T>(List<T> into) where T : EngineObject
    {
        foreach (var listed in FindListed())
        {
            if (listed is GameObject template) CollectBelow(template, into);
            else if (listed is T found) into.Add(found);
        }

        foreach (var scene in Scenes.Loaded.Append(Scenes.Lasting))
            foreach (var root in scene.Roots) CollectBelow(root, into);
    }

    /// <summary>Registers an asset, or the root object of a template.</summary>
    internal static void Add(EngineObject made)
    {
        lock (listings)
        {
            if (!listings.TryGetValue(made.GetType(), out var listing)) listings.Add(made.GetType(), listing = new Listing());
            listing.Add(made);
        }
    }

    private static List<EngineObject> FindListed()
    {
        var found = new List<EngineObject>();
        lock (listings)
        {
            foreach (var listing in listings.Values) listing.CollectLiving(found);
        }

        return found;
    }

    private static void CollectBelow<T>(GameObject at, List<T> into) where T : EngineObject
    {
        if (at is T found) into.Add(found);
        foreach (var component in at.Components)
            if (component is T part) into.Add(part);
        for (int i = 0; i < at.Transform.ChildCount; i++) CollectBelow(at.Transform.GetChild(i).GameObject, into);
    }

    private sealed class Listing
    {
        private readonly List<WeakReference<EngineObject>> all = [];
        private int nextCleaning = 64;

        public void Add(EngineObject made)
        {
            if (all.Count >= nextCleaning)
            {
                all.RemoveAll(static reference => !reference.TryGetTarget(out var target) || target.IsDestroyed);
                nextCleaning = Math.Max(64, all.Count * 2);
            }

            all.Add(new WeakReference<EngineObject>(made));
        }

        public void CollectLiving(List<EngineObject> into)
        {
            foreach (var reference in all)
                if (reference.TryGetTarget(out var target) && target) into.Add(target);
        }
    }
}
