using Engine.UI;

namespace KX.Utility;

/// <summary>A grid that makes as many cells as the view needs, a line a frame. What is laid out before its cell exists is filled as soon as that is there.</summary>
[Exposed]
public sealed class GridAndLoopDynamic : LoopingGrid
{
    /// <summary>What a list that is switched off keeps for the next time.</summary>
    [Stored] private List<RectTransform> kept = [];

    /// <summary>So many cells have their object.</summary>
    private int made;

    /// <summary>Makes the object of a cell, by the cell's number.</summary>
    [Exposed] public Func<int, GameObject>? customNewChildItem { get; set; }

    /// <summary>Takes an object back, rather than having it destroyed.</summary>
    [Exposed] public Action<GameObject>? destroyChildItem { get; set; }

    /// <summary>Lines beyond those that fill the view.</summary>
    [Exposed] public int overLine = 1;

    /// <summary>Keeps the objects while the list is switched off.</summary>
    [Exposed] public bool isCacheItem;

    /// <summary>What cells are copied from.</summary>
    [Exposed] public GameObject? firstLoopItem;

    private int childCount => Across * (Math.Max(1, overLine) + (int)MathF.Ceiling(ViewLength / Pitch));

    [Exposed]
    public override void InitChildItems()
    {
        ClearChild();
        if (firstLoopItem) firstLoopItem!.Transform.LocalScale = Vector3.Zero;
        Grow();
        RePosition();
    }

    [Exposed]
    public override void ClearChild()
    {
        foreach (var item in Items)
            if (item.Object.OrNull() is { } thing) Remove(thing);

        made = 0;
        base.ClearChild();
    }

    /// <summary>Shows an entry as the first in view.</summary>
    /// <param name="luaRealIndex">Counted from 1.</param>
    [Exposed]
    public void WrapChildPosWithRealIndex(int luaRealIndex)
    {
        MoveTo(luaRealIndex - 1);
        RefreshChildData();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        InitChildItems();
    }

    protected override void OnFrame()
    {
        if (made == Items.Count) return;
        for (int end = Math.Min(Items.Count, made + Across); made < end; made++) (Items[made].Object, Items[made].RealIndex) = (Make(made), null);
        Arrange(isFresh: false);
    }

    /// <summary>Whoever fills the cells has to say so again after each time.</summary>
    protected override void OnDisable()
    {
        base.OnDisable();
        ClearChild();
        onInitializeItem = null;
    }

    private protected override void OnMoved()
    {
        Grow();
        base.OnMoved();
    }

    private void Grow()
    {
        while (Items.Count < childCount) Items.Add(new LoopItem());
    }

    private RectTransform? Make(int cell)
    {
        while (kept.Count > 0)
        {
            var old = kept[^1];
            kept.RemoveAt(kept.Count - 1);
            if (old) return old;
        }

        var thing = customNewChildItem?.Invoke(cell) ?? (firstLoopItem ? GameObject.Instantiate(firstLoopItem!, Transform) : null);
        if (thing.OrNull()?.Transform is not RectTransform rect) return null;
        if (rect.Parent != Transform) rect.SetParent(Transform, keepWorldPlacement: false);
        thing!.SetActive(true);
        return rect;
    }

    private void Remove(RectTransform thing)
    {
        if (isCacheItem)
        {
            thing.LocalScale = Vector3.Zero;
            kept.Add(thing);
        }
        else if (destroyChildItem is not null)
        {
            destroyChildItem(thing.GameObject);
        }
        else
        {
            Destroy(thing.GameObject);
        }
    }
}
