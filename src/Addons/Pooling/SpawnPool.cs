namespace Addons.Pooling;

/// <summary>An object pool for instances of templates (prefabs), keyed by the path of the template.</summary>
[Exposed]
public class SpawnPool : Behaviour
{
    private readonly Dictionary<string, TemplatePool> pools = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<GameObject, TemplatePool> spawned = [];

    /// <summary>The numbers of instances in use and in the pool, by the path of their template.</summary>
    public IEnumerable<(string Path, int Spawned, int Waiting)> Templates
    {
        get
        {
            var inUse = spawned.Where(static pair => pair.Key).CountBy(static pair => pair.Value).ToDictionary();
            return pools.Select(pool => (pool.Key, inUse.GetValueOrDefault(pool.Value) + pool.Value.LiveCopies, pool.Value.Count));
        }
    }

    public bool HasPool(string path) => pools.ContainsKey(path);

    /// <summary>
    /// Replaces the handle that keeps a path's template loaded, and disposes of the previous one. Returns false if the path has no pool with this
    /// template.
    /// </summary>
    /// <param name="load">The new handle; null to keep the previous one.</param>
    public bool Renew(string path, GameObject template, IDisposable? load)
    {
        if (pools.GetValueOrDefault(path) is not { } pool || pool.Template != template) return false;
        pool.Hold(load);
        return true;
    }

    /// <summary>Registers the template of a path and returns its new pool. A previous pool of the path is disposed of.</summary>
    /// <param name="load">Keeps the template loaded. Disposed together with the pool.</param>
    public TemplatePool CreatePool(string path, GameObject template, IDisposable? load = null)
    {
        var pool = new TemplatePool(template, load, Transform);
        pools.GetValueOrDefault(path)?.Dispose();
        pools[path] = pool;
        return pool;
    }

    /// <summary>
    /// Rents an instance from the pool, or creates one, and activates it below the pool's object. Throws if the path has no template.
    /// </summary>
    public GameObject Spawn(string path)
    {
        var copy = SpawnInactive(path);
        copy.SetActive(true);
        return copy;
    }

    /// <summary>Rents an inactive instance, so that it can be positioned before it becomes active. Throws if the path has no template.</summary>
    public GameObject SpawnInactive(string path)
    {
        if (!pools.TryGetValue(path, out var pool)) throw new ArgumentException($"{this} has no template for {path}.");
        var copy = pool.Rent();
        spawned[copy] = pool;
        return copy;
    }

    /// <summary>Creates an instance that the caller destroys instead of returning it to the pool. Until then its template counts as in use.</summary>
    public GameObject Copy(string path) =>
        pools.TryGetValue(path, out var pool) ? pool.Copy() : throw new ArgumentException($"{this} has no template for {path}.");

    /// <summary>Returns an instance to the pool; further calls have no effect. An object that was not rented from this pool is destroyed.</summary>
    public void Despawn(GameObject? copy)
    {
        if (!copy) return;
        if (spawned.Remove(copy, out var pool)) pool.Return(copy);
        else if (copy.ActiveSelf || copy.Transform.Parent != Transform) Destroy(copy);
    }

    /// <summary>Unloads each template without instances in use, and destroys its pooled instances.</summary>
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

    /// <summary>Destroys all pooled instances that aren't in use. The templates stay loaded.</summary>
    public void DestroyWaiting()
    {
        foreach (var pool in pools.Values) pool.DestroyWaiting();
    }

    protected override void OnDestroy()
    {
        foreach (var pool in pools.Values) pool.Dispose();
    }
}
