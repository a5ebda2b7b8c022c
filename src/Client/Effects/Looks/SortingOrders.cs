using Engine.Rendering;

namespace KX.Game;

/// <summary>Changes the sorting order of renderers while it is enabled.</summary>
public class NewRendererSortingingOrder : Behaviour
{
    /// <summary>Whether it changes only its own object's renderer, instead of all below it.</summary>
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

/// <summary>Sets one sorting order for all renderers below it, just below a given queue.</summary>
public class RenderQueueView : Behaviour
{
    public int _lastQueue = 3000;
    public int offetQueue = 1;

    private readonly List<Renderer> renderers = [];

    /// <summary>Lowers the sorting order by one step with each call.</summary>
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

/// <summary>Sets one sorting order for all renderers below it.</summary>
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

/// <summary>Sets one sorting order for a list of renderers.</summary>
public class SortOrderChange : Behaviour
{
    public int order;
    public List<Renderer> renderers = [];

    /// <summary>Fills the list with all renderers below it that have a material, in the order of the hierarchy.</summary>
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

/// <summary>Sets the sorting order of a renderer in the interface.</summary>
public class UIMeshOrder : Behaviour
{
    public int _Order = 201;

    protected override void OnAdded()
    {
        if (GetComponent<Renderer>() is { } renderer) renderer.SortingOrder = _Order;
    }
}

/// <summary>A sorting step that content stores for tools.</summary>
public class RendererSortingOrderOriginallyItem : Behaviour
{
    public int orderChangeSortingOrder;
}

/// <summary>Draws an effect in the interface above a panel, at the distance that its prefab defines.</summary>
[Exposed]
public class LunethSortingObject : Behaviour
{
    /// <summary>The lowest sorting order that is relative to that of the panel. Lower ones are absolute.</summary>
    [Exposed] public const int SORT_INDEX_BASE = 20000;

    [Exposed] public int sortIndex = SORT_INDEX_BASE;
    [Exposed] public bool isAllowCustom;
    public Renderer? r;
    public LightweightParticleSystem? lps;

    /// <summary>The sorting order from the prefab.</summary>
    private int? cacheSortIndex;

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
