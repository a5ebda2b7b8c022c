using Engine.Rendering;

namespace KX.Game;

/// <summary>Adds an offset to the sorting order of renderers while it is enabled.</summary>
public class NewRendererSortingingOrder : Behaviour
{
    /// <summary>Whether the offset applies only to the renderer on its own object. Otherwise it applies to the active ones below, too.</summary>
    public bool isSingleRender = true;
    public int m_ChangeSortingOrder;

    private readonly List<Renderer> renderers = [];
    private readonly Dictionary<Renderer, int> orderOriginallyItem = [];
    private int curSortingOrder;

    protected override void OnAdded()
    {
        if (!isSingleRender) GetComponentsInChildren(renderers);
        else if (GetComponent<Renderer>() is { } own) renderers.Add(own);
    }

    protected override void OnEnable() => Apply();

    protected override void OnFrame()
    {
        if (curSortingOrder != m_ChangeSortingOrder) Apply();
    }

    protected override void OnDisable()
    {
        foreach (var (renderer, order) in orderOriginallyItem)
            if (renderer) renderer.SortingOrder = order;
    }

    private void Apply()
    {
        curSortingOrder = m_ChangeSortingOrder;
        foreach (var renderer in renderers)
        {
            if (!renderer) continue;
            // A single renderer continues from its current order.
            if (isSingleRender || !orderOriginallyItem.ContainsKey(renderer)) orderOriginallyItem[renderer] = renderer.SortingOrder;
            renderer.SortingOrder = orderOriginallyItem[renderer] + m_ChangeSortingOrder;
        }
    }
}

/// <summary>
/// Sets the same sorting order for the active renderers on its object and below: initially <see cref="_lastQueue"/> minus <see cref="offetQueue"/>.
/// </summary>
public class RenderQueueView : Behaviour
{
    public int _lastQueue = 3000;
    public int offetQueue = 1;

    private readonly List<Renderer> renderers = [];

    /// <summary>Lowers <see cref="_lastQueue"/> by <see cref="offetQueue"/>, and sets it as the sorting order of the renderers.</summary>
    public void Init()
    {
        _lastQueue -= offetQueue;
        foreach (var renderer in renderers)
            if (renderer) renderer.SortingOrder = _lastQueue;
    }

    protected override void OnFirstFrame()
    {
        GetComponentsInChildren(renderers);
        Init();
    }
}

/// <summary>Sets the same sorting order for listed renderers before its first frame; by default for the active ones on its object and below.</summary>
public class RenderQueueModifier : Behaviour
{
    public int offetQueue = 1;
    public List<Renderer> _renderers = [];

    protected override void OnAdded()
    {
        if (_renderers.Count == 0) GetComponentsInChildren(_renderers);
    }

    protected override void OnFirstFrame()
    {
        foreach (var renderer in _renderers)
            if (renderer) renderer.SortingOrder = offetQueue;
    }
}

/// <summary>Sets the same sorting order for a list of renderers before its first frame.</summary>
public class SortOrderChange : Behaviour
{
    public int order;
    public List<Renderer> renderers = [];

    /// <summary>Fills the list with all renderers on its object and below that have a material.</summary>
    public void FindAllRenderer()
    {
        renderers.Clear();
        GetComponentsInChildren(renderers, includeInactive: true);
        renderers.RemoveAll(static renderer => !renderer.SharedMaterial);
    }

    protected override void OnFirstFrame()
    {
        foreach (var renderer in renderers)
            if (renderer) renderer.SortingOrder = order;
    }
}

/// <summary>Sets the sorting order of its object's renderer, for a mesh in the interface.</summary>
public class UIMeshOrder : Behaviour
{
    public int _Order = 201;

    protected override void OnAdded()
    {
        if (GetComponent<Renderer>() is { } renderer) renderer.SortingOrder = _Order;
    }
}

/// <summary>Stores an offset of the sorting order for content tools. The client doesn't read it.</summary>
public class RendererSortingOrderOriginallyItem : Behaviour
{
    public int orderChangeSortingOrder;
}

/// <summary>
/// Sets the sorting order of an effect in the interface: a fixed one or, by default, one relative to that of its panel, which scripts pass to
/// <see cref="SetSortingOrder(int)"/>.
/// </summary>
[Exposed]
public class LunethSortingObject : Behaviour
{
    /// <summary>From this value on, the <see cref="sortIndex"/> of a prefab is relative to its panel's order. Lower values are absolute.</summary>
    [Exposed] public const int SORT_INDEX_BASE = 20000;

    [Exposed] public int sortIndex = SORT_INDEX_BASE;

    /// <summary>Only stored, for scripts.</summary>
    [Exposed] public bool isAllowCustom;
    public Renderer? r;
    public LightweightParticleSystem? lps;

    /// <summary>The <see cref="sortIndex"/> in the prefab, before <see cref="SetSortingOrder(int)"/> changes it; null until it is read.</summary>
    [Stored] private int? cacheSortIndex;

    [Exposed] public void SetSortingOrder() => SetSortingOrder(sortIndex);

    [Exposed]
    public void SetSortingOrder(int index)
    {
        cacheSortIndex ??= sortIndex;
        if (cacheSortIndex < SORT_INDEX_BASE) return;
        sortIndex = index + cacheSortIndex.Value - SORT_INDEX_BASE;
        Apply();
    }

    protected override void OnAdded()
    {
        cacheSortIndex ??= sortIndex;
        Apply();
    }

    private void Apply()
    {
        r = r.OrNull() ?? GetComponent<Renderer>();
        lps = lps.OrNull() ?? GetComponent<LightweightParticleSystem>();
        if (r) r.SortingOrder = sortIndex;
        if (lps) lps.sortingOrder = sortIndex;
    }
}
