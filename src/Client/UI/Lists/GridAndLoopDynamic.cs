using Engine.UI;

namespace KX.Utility;

/// <summary>
/// A virtualized grid that creates as many cells as the view needs, one line per frame. A cell is filled as soon as its object exists.
/// </summary>
[Exposed]
public sealed class GridAndLoopDynamic : LoopingGrid
{
    /// <summary>Unused objects of cells, kept for reuse if <see cref="isCacheItem"/> is set.</summary>
    [Stored] private List<RectTransform> kept = [];

    /// <summary>The number of cells whose game object has been created.</summary>
    private int createdCount;

    /// <summary>Whether a script has cleared the list, and has not requested any entries since.</summary>
    private bool isEmptied;

    /// <summary>Creates the object of the cell with this index, instead of a copy of <see cref="firstLoopItem"/>.</summary>
    [Exposed] public Func<int, GameObject>? customNewChildItem { get; set; }

    /// <summary>
    /// Called to remove the object of each cell that is no longer needed. Without a subscriber, the object is destroyed. Not used if
    /// <see cref="isCacheItem"/> keeps the objects.
    /// </summary>
    [Exposed] public Action<GameObject>? destroyChildItem { get; set; }

    /// <summary>The number of lines of cells in addition to those that fill the view. Values below 1 count as 1.</summary>
    [Exposed] public int overLine = 1;

    /// <summary>Whether the objects of cells that are no longer needed, for example while the list is disabled, are kept for reuse.</summary>
    [Exposed] public bool isCacheItem;

    /// <summary>The template of the cells. It is hidden, and not a cell itself.</summary>
    [Exposed] public GameObject? firstLoopItem;

    private int RequiredCellCount => CellsPerLine * (Math.Max(1, overLine) + (int)MathF.Ceiling(ViewLength / Pitch));

    [Exposed]
    public override void InitChildItems()
    {
        RemoveCells();
        if (firstLoopItem) firstLoopItem!.Transform.LocalScale = Vector3.Zero;
        RePosition();
    }

    /// <summary>
    /// Removes all cells. The list stays empty until a script calls <see cref="LoopingGrid.SetMinMaxIndex"/> or refreshes it.
    /// </summary>
    [Exposed]
    public override void ClearChild()
    {
        isEmptied = true;
        RemoveCells();
    }

    /// <summary>Scrolls until an entry is in the first visible line, or the end of the list is reached, and refills all cells.</summary>
    /// <param name="luaRealIndex">The index of the entry, counted from 1.</param>
    [Exposed]
    public void WrapChildPosWithRealIndex(int luaRealIndex)
    {
        MoveTo(luaRealIndex - 1);
        RefreshChildData();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (!isEmptied) InitChildItems();
    }

    protected override void OnFrame()
    {
        if (createdCount == Items.Count) return;
        for (int end = Math.Min(Items.Count, createdCount + CellsPerLine); createdCount < end; createdCount++)
        {
            var item = Items[createdCount];
            var cellObject = Make(createdCount);
            if (createdCount >= Items.Count || Items[createdCount] != item)
            {
                // The callback that made the object has had all cells replaced.
                if (cellObject) Remove(cellObject);
                return;
            }

            (item.Object, item.RealIndex) = (cellObject, null);
        }

        Arrange(isFresh: false);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        RemoveCells();
    }

    protected override void OnDestroy() => ClearListeners();

    private protected override void OnMoved()
    {
        if (isEmptied) return;
        AddMissingCells();
        base.OnMoved();
    }

    private protected override void CreateCells()
    {
        isEmptied = false;
        if (IsActiveAndEnabled) AddMissingCells();
    }

    private void RemoveCells()
    {
        LoopItem[] old = [.. Items];
        Items.Clear();
        createdCount = 0;
        foreach (var item in old)
            if (item.Object.OrNull() is { } cellObject) Remove(cellObject);
    }

    private void AddMissingCells()
    {
        while (Items.Count < RequiredCellCount) Items.Add(new LoopItem());
    }

    private RectTransform? Make(int cell)
    {
        while (kept.Count > 0)
        {
            var old = kept[^1];
            kept.RemoveAt(kept.Count - 1);
            if (old) return old;
        }

        var cellObject = customNewChildItem?.Invoke(cell) ?? (firstLoopItem ? GameObject.Instantiate(firstLoopItem!, Transform) : null);
        if (cellObject.OrNull()?.Transform is not RectTransform rect) return null;
        if (rect.Parent != Transform) rect.SetParent(Transform, keepWorldPlacement: false);
        cellObject!.SetActive(true);
        return rect;
    }

    private void Remove(RectTransform cellObject)
    {
        if (isCacheItem)
        {
            cellObject.LocalScale = Vector3.Zero;
            kept.Add(cellObject);
        }
        else if (destroyChildItem is not null)
        {
            destroyChildItem(cellObject.GameObject);
        }
        else
        {
            Destroy(cellObject.GameObject);
        }
    }
}
