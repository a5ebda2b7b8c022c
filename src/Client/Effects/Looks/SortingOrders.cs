using Engine.Rendering;

namespace KX.Game;

/// <summary>Draws what lies below it later or earlier, as long as it is switched on.</summary>
public class NewRendererSortingingOrder : Behaviour
{
    /// <summary>Moves only its own object's renderer.</summary>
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
            // One alone is moved on from where it is by now.
            if (isSingleRender || !orderOriginallyItem.ContainsKey(renderer)) orderOriginallyItem[renderer] = renderer.SortingOrder;
            renderer.SortingOrder = orderOriginallyItem[renderer] + m_ChangeSortingOrder;
        }
    }
}

/// <summary>Gives all below it one order, just below a queue.</summary>
public class RenderQueueView : Behaviour
{
    public int _lastQueue = 3000;
    public int offetQueue = 1;

    private readonly List<Renderer> renderers = [];

    /// <summary>Goes one step further down each time.</summary>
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

/// <summary>Gives all below it one order.</summary>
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

/// <summary>Gives some renderers one order.</summary>
public class SortOrderChange : Behaviour
{
    public int order;
    public List<Renderer> renderers = [];

    /// <summary>Takes all below it that have a look, from above.</summary>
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

/// <summary>Keeps one renderer of the interface in its order.</summary>
public class UIMeshOrder : Behaviour
{
    public int _Order = 201;

    protected override void OnAdded()
    {
        if (GetComponent<Renderer>() is { } renderer) renderer.SortingOrder = _Order;
    }
}

/// <summary>A step that content keeps for tools.</summary>
public class RendererSortingOrderOriginallyItem : Behaviour
{
    public int orderChangeSortingOrder;
}

/// <summary>Draws an effect in the interface as far above a panel as its template says.</summary>
[Exposed]
public class LunethSortingObject : Behaviour
{
    /// <summary>Orders from here on count from the panel's. Those below are kept.</summary>
    [Exposed] public const int SORT_INDEX_BASE = 20000;

    [Exposed] public int sortIndex = SORT_INDEX_BASE;
    [Exposed] public bool isAllowCustom;
    public Renderer? r;
    public LightweightParticleSystem? lps;

    /// <summary>The order that the template gave it.</summary>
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
