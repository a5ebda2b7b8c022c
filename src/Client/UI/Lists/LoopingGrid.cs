using Engine.UI;
using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>Shows any number of entries in the few cells that fill the view: what leaves it at one end comes back at the other with another entry.</summary>
/// <remarks>A cell shows only entries whose number leaves its own when divided by the number of cells. So each entry has one cell, however far the view leaps.</remarks>
[Exposed]
public abstract class LoopingGrid : Behaviour
{
    /// <summary>A callback that requests a refresh each time would never end.</summary>
    private const int MostRunsInACall = 64;

    private bool isArranging;
    private bool isArrangeRequested;

    /// <summary>Where the list began. A copy of one that was scrolled goes back there, too.</summary>
    [Stored] private Vector2? startPos;

    /// <summary>Fills a cell: its object, its number among the cells, and that of the entry it shows now.</summary>
    [Exposed] public Action<GameObject, int, int>? onInitializeItem { get; set; }

    /// <summary>The nearest one above unless it is set.</summary>
    [Exposed] public ScrollView? mScroll;

    [Exposed] public int cell_x = 100;
    [Exposed] public int cell_y = 100;

    /// <summary>Hides the cells that wait out of view.</summary>
    [Exposed] public bool cullContent = true;

    /// <summary>The first entry, and the one behind the last.</summary>
    [Exposed] public int minIndex;
    [Exposed] public int maxIndex;

    [Exposed] public ArrangeType arrangeType;
    [Exposed] public StartConner startConner;

    /// <summary>There is an entry for every number, also below 0.</summary>
    [Exposed] public bool isLoopMode;

    /// <summary>Cells in a line.</summary>
    [Exposed] public int ConstraintCount;

    [Stored] private protected List<LoopItem> Items { get; private set; } = [];

    private protected RectTransform Content => (RectTransform)Transform;

    private protected int Across => Math.Max(1, ConstraintCount);

    /// <summary>From one line to the next.</summary>
    private protected float Pitch => Math.Max(1, Axis == 0 ? cell_x : cell_y);

    /// <summary>The length of the view across the lines.</summary>
    private protected float ViewLength => (mScroll ? mScroll!.View : (RectTransform)Transform.Parent!).Rect.Size[Axis];

    /// <summary>0 when the lines lie side by side, 1 when they lie one below the other.</summary>
    private int Axis => arrangeType == ArrangeType.Horizontal ? 1 : 0;

    private CellGrid Grid => new(new Vector2(Math.Max(1, cell_x), Math.Max(1, cell_y)), Across, arrangeType, startConner);

    // ---- What scripts do with it -----------------------------------------------------------------------------

    /// <summary>Gets its cells anew.</summary>
    [Exposed] public abstract void InitChildItems();

    [Exposed] public virtual void ClearChild() => Items.Clear();

    [Exposed]
    public void SetMinMaxIndex(int min, int max)
    {
        (minIndex, maxIndex) = (min, max);
        CreateCells();
    }

    /// <summary>Goes back to where the list began, and fills all cells.</summary>
    [Exposed]
    public void ResetPosition()
    {
        mScroll.OrNull()?.StopMovement();
        Content.AnchoredPosition = startPos ??= Content.AnchoredPosition;
        RePosition();
    }

    [Exposed] public void RePosition() => Arrange(isFresh: true);

    /// <summary>Fills all cells anew where they are.</summary>
    [Exposed] public void RefreshChildData() => Arrange(isFresh: true);

    /// <summary>Where the line of an entry begins.</summary>
    [Exposed]
    public Vector3 getRealShouldPos(int realIndex) =>
        Items.Count == 0 ? default : new Vector3(Grid.PlaceOf(Grid.LineOf(realIndex) * Across), 0);

    /// <summary>The number of the cell that shows an entry when it is in view.</summary>
    [Exposed] public int getIndexWithRealIndex(int realIndex) => Items.Count == 0 ? 0 : CellOf(realIndex);

    // ----------------------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        if (!mScroll) mScroll = GetComponentInParent<ScrollView>(includeInactive: true);
        minIndex = Math.Min(minIndex, maxIndex);
        startPos ??= Content.AnchoredPosition;
    }

    protected override void OnEnable()
    {
        if (mScroll) mScroll!.Moved += OnMoved;
    }

    protected override void OnDisable()
    {
        if (mScroll) mScroll!.Moved -= OnMoved;
    }

    private protected virtual void OnMoved() => Arrange(isFresh: false);

    /// <summary>Makes sure that there are cells, since a script wants to show something.</summary>
    private protected virtual void CreateCells()
    {
    }

    /// <summary>Removes the callbacks of scripts, which otherwise keep each other and the list in memory.</summary>
    internal void ClearListeners() => onInitializeItem = null;

    /// <summary>Moves the content so that the line of an entry comes first in view, or as near to it as the end of the list lets it.</summary>
    private protected void MoveTo(int entry)
    {
        mScroll.OrNull()?.StopMovement();
        float way = Grid.LineOf(entry) * Pitch;
        if (!isLoopMode) way = Math.Clamp(way, 0, Math.Max(0, Grid.SizeFor(maxIndex)[Axis] - ViewLength));
        var place = Content.AnchoredPosition;
        startPos ??= place;
        place[Axis] = startPos.Value[Axis] - (way * Grid.Direction[Axis]);
        Content.AnchoredPosition = place;
    }

    /// <summary>Gives every cell the entry that belongs where the view is, and fills those for which it is another one.</summary>
    /// <remarks>What a callback requests is done when the current run is complete.</remarks>
    private protected void Arrange(bool isFresh)
    {
        if (isFresh)
        {
            CreateCells();
            foreach (var item in Items) item.RealIndex = null;
        }

        isArrangeRequested = true;
        if (isArranging) return;
        isArranging = true;
        try
        {
            for (int i = 0; isArrangeRequested && i < MostRunsInACall; i++)
            {
                isArrangeRequested = false;
                ArrangeOnce();
            }

            if (isArrangeRequested) GameLog.LogError($"{Name}: onInitializeItem requests another refresh each time.");
        }
        finally
        {
            isArranging = false;
        }
    }

    private void ArrangeOnce()
    {
        var grid = Grid;
        Content.Pivot = grid.Origin;
        var (start, end) = FindView(grid);
        int first = FindFirstLine(grid, start) * Across;
        Content.SetSize(grid.SizeFor(isLoopMode ? Math.Max(0, first + Items.Count) : maxIndex));
        for (int i = 0; i < Items.Count; i++)
        {
            var item = Items[i];
            int entry = first + CellOf(i - first);
            bool isNew = item.RealIndex != entry, exists = isLoopMode || (entry >= minIndex && entry < maxIndex);
            item.RealIndex = entry;
            if (!item.Object) continue;
            if (isNew) item.Put(grid);
            float place = grid.PlaceOf(entry)[Axis] * grid.Direction[Axis];
            item.Show(exists && (!cullContent || (place > start - Pitch && place < end + Pitch)));
            if (isNew && exists) onInitializeItem?.Invoke(item.Object!.GameObject, i, entry);
        }
    }

    /// <summary>The remainder, never below 0.</summary>
    private int CellOf(int entry) => ((entry % Items.Count) + Items.Count) % Items.Count;

    /// <summary>Which part of the way from its beginning to its end is in view.</summary>
    private (float Start, float End) FindView(CellGrid grid)
    {
        var view = (mScroll ? mScroll!.View : (RectTransform)Transform.Parent!).RectIn(Transform);
        return grid.Direction[Axis] > 0 ? (view.Min[Axis], view.Max[Axis]) : (-view.Max[Axis], -view.Min[Axis]);
    }

    /// <summary>The cells lie around the view, but none beyond the ends of the list that could show an entry.</summary>
    private int FindFirstLine(CellGrid grid, float start)
    {
        int lines = Math.Max(1, Items.Count / Across), inView = (int)MathF.Ceiling(ViewLength / Pitch) + 1;
        int first = (int)MathF.Floor(start / Pitch) - (Math.Max(0, lines - inView) / 2);
        return isLoopMode ? first : Math.Max(grid.LineOf(minIndex), Math.Min(first, grid.LineOf(maxIndex - 1) + 1 - lines));
    }
}
