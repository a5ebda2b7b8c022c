using Addons.Pooling;
using Engine.UI;
using Framework;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>
/// Creates copies of interface templates, from an object pool if the template has one. The unused copies lie below the root canvas.
/// </summary>
/// <param name="host">Runs the routines that create copies in advance, one copy per frame.</param>
internal sealed class InterfacePool(Behaviour host)
{
    private const string RootName = "UIPool";

    private SpawnPool? pool;

    public void Start(Transform root)
    {
        var home = root.Find(RootName) ?? new GameObject(RootName).Transform;
        home.SetParent(root, keepWorldPlacement: false);
        pool = home.GameObject.GetOrAddComponent<SpawnPool>();
    }

    public bool HasPool(string name) => pool && pool.HasPool(name);

    // ---- Copies ----------------------------------------------------------------------------------------------

    /// <summary>Returns a copy of the template at a path, from its pool if there is one. Returns null when there is no such template.</summary>
    public GameObject? GetCopy(string path)
    {
        if (!HasPool(path)) return ResourceManager.Instantiate(path);
        var copy = pool!.Spawn(path);
        var mark = copy.GetOrAddComponent<UICacheMark>();
        (mark.path, mark.state) = (path.ToLowerInvariant(), UIPoolState.Spawned);
        return copy;
    }

    /// <summary>
    /// Activates a template, and returns a copy without a parent. The copy has the template's local position, rotation and scale. Returns null
    /// without a template.
    /// </summary>
    public static GameObject? Copy(GameObject? template)
    {
        if (!template) return null;
        template.SetActive(true);
        var copy = GameObject.Instantiate(template);
        var (from, to) = (template.Transform, copy.Transform);
        (to.LocalRotation, to.LocalScale) = (from.LocalRotation, from.LocalScale);
        if (from is RectTransform source && to is RectTransform rect) (rect.AnchoredPosition, rect.Depth) = (source.AnchoredPosition, source.Depth);
        else to.LocalPosition = from.LocalPosition;
        return copy;
    }

    /// <summary>
    /// Returns a copy from <see cref="GetCopy"/> to its pool if it has one, and destroys any other object. Repeated calls have no effect.
    /// </summary>
    public void Release(GameObject? copy)
    {
        if (!copy) return;
        if (copy.GetComponent<UICacheMark>() is not { } mark || !HasPool(mark.path))
        {
            EngineObject.Destroy(copy);
        }
        else if (mark.state == UIPoolState.Spawned)
        {
            mark.ResetUI();
            pool!.Despawn(copy);
        }
    }

    // ---- Templates -------------------------------------------------------------------------------------------

    /// <summary>
    /// Creates a pool for the template at a path. Returns null, and logs an error, when there is no such template or it already has a pool.
    /// </summary>
    /// <param name="amount">The number of copies that are created in advance.</param>
    /// <param name="limit">The maximum number of unused copies.</param>
    public TemplatePool? CreatePool(string path, int amount, int limit)
    {
        var request = Facade.GetManager<ResourcesManager>().LoadAsset(path);
        if (request.gameObject.OrNull() is { } template && !HasPool(path)) return Add(path, template, request, amount, limit);
        GameLog.LogError(request.gameObject ? $"{LogTexts.PoolExists}{path}" : $"{LogTexts.NoTemplateForPool}{path}");
        request.Dispose();
        return null;
    }

    /// <summary>
    /// Creates a pool for a template, which gets the name of the pool. Replaces an existing pool of this name if it has another template. Returns
    /// false when there is no template.
    /// </summary>
    /// <param name="load">Keeps the template loaded. Disposed together with the pool.</param>
    /// <param name="amount">The number of copies that are created in advance; at least 1.</param>
    /// <remarks>Called again when a panel is reopened, with its current template.</remarks>
    public bool TryCreatePool(string name, GameObject? template, IDisposable? load, int amount)
    {
        if (!template || !pool) return false;
        template.Name = name;
        if (!pool.Renew(name, template, load)) Add(name, template, load, Math.Max(amount, 1), int.MaxValue);
        return true;
    }

    private TemplatePool Add(string name, GameObject template, IDisposable? load, int amount, int limit)
    {
        var created = pool!.CreatePool(name, template, load);
        created.MaxWaiting = limit;
        host.StartRoutine(created.Preload(amount));
        return created;
    }

    // ---- Pools by name ---------------------------------------------------------------------------------------

    public GameObject? Spawn(string name, Transform parent)
    {
        if (!HasPool(name)) return null;
        var part = pool!.Spawn(name);
        part.Transform.SetParent(parent, keepWorldPlacement: false);
        part.Transform.LocalPosition = Vector3.Zero;
        part.Transform.LocalRotation = Quaternion.Identity;
        part.Transform.LocalScale = Vector3.One;
        return part;
    }

    public void Despawn(GameObject? part) => pool.OrNull()?.Despawn(part);

    /// <summary>Destroys the unused copies in all pools. The templates stay registered.</summary>
    public void DestroyWaiting() => pool.OrNull()?.DestroyWaiting();

    public IEnumerable<(string Name, int Count)> Waiting => pool.OrNull()?.Templates.Select(static template => (template.Path, template.Waiting)) ?? [];
}
