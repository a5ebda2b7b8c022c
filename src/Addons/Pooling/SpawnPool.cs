namespace Addons.Pooling;

/// <summary>Hands out copies of templates, by the paths that those came from, and takes them back for the next one who asks.</summary>
[Exposed]
public class SpawnPool : Behaviour
{
    private readonly Dictionary<string, TemplatePool> pools = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<GameObject, TemplatePool> spawned = [];

    /// <summary>How many copies are in use and how many wait, by the paths of their templates.</summary>
    public IEnumerable<(string Path, int Spawned, int Waiting)> Templates
    {
        get
        {
            var inUse = spawned.Where(static pair => pair.Key).CountBy(static pair => pair.Value).ToDictionary();
            return pools.Select(pool => (pool.Key, inUse.GetValueOrDefault(pool.Value) + pool.Value.LiveCopies, pool.Value.Count));
        }
    }

    public bool HasPool(string path) => pools.ContainsKey(path);

    /// <summary>Whether a path has this template already. Its pool holds that by the new load from then on, if there is one.</summary>
    public bool Renew(string path, GameObject template, IDisposable? load)
    {
        if (pools.GetValueOrDefault(path) is not { } pool || pool.Template != template) return false;
        pool.Hold(load);
        return true;
    }

    /// <summary>Makes the template of a path known, in place of one that was before.</summary>
    /// <param name="load">Holds the template; let go of together with the pool.</param>
    public TemplatePool CreatePool(string path, GameObject template, IDisposable? load = null)
    {
        var pool = new TemplatePool(template, load, Transform);
        pools.GetValueOrDefault(path)?.Dispose();
        pools[path] = pool;
        return pool;
    }

    /// <summary>Gives a copy that nobody uses, or a new one. It hangs below the pool until it is moved.</summary>
    public GameObject Spawn(string path)
    {
        var copy = SpawnAsleep(path);
        copy.SetActive(true);
        return copy;
    }

    /// <summary>Gives one that is switched off, so that it can be given its place before it wakes.</summary>
    public GameObject SpawnAsleep(string path)
    {
        if (!pools.TryGetValue(path, out var pool)) throw new ArgumentException($"{this} has no template for {path}.");
        var copy = pool.Take();
        spawned[copy] = pool;
        return copy;
    }

    /// <summary>Makes a copy for good: whoever has it destroys it. Its template stays known as long as it lives.</summary>
    public GameObject Copy(string path) =>
        pools.TryGetValue(path, out var pool) ? pool.Copy() : throw new ArgumentException($"{this} has no template for {path}.");

    /// <summary>Takes a copy back, once. What did not come from here is destroyed.</summary>
    public void Despawn(GameObject? copy)
    {
        if (!copy) return;
        if (spawned.Remove(copy, out var pool)) pool.PutBack(copy);
        else if (copy.ActiveSelf || copy.Transform.Parent != Transform) Destroy(copy);
    }

    /// <summary>Lets go of all templates of which no copy is in use.</summary>
    [Exposed]
    public void ClearUnusedPrefabPool()
    {
        foreach (var copy in spawned.Keys.Where(static copy => !copy).ToArray()) spawned.Remove(copy);
        foreach (var (path, pool) in pools.ToArray())
        {
            if (spawned.ContainsValue(pool) || pool.LiveCopies > 0) continue;
            pools.Remove(path);
            pool.Dispose();
        }
    }

    /// <summary>Destroys the copies that wait. The templates stay known.</summary>
    public void DestroyWaiting()
    {
        foreach (var pool in pools.Values) pool.DestroyWaiting();
    }

    protected override void OnDestroy()
    {
        foreach (var pool in pools.Values) pool.Dispose();
    }
}
