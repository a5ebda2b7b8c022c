using Engine.UI;
using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>
/// A virtualized grid: shows any number of entries in the few cells that fill the view. Cells that leave it at one end are reused at the
/// other.
/// </summary>
/// <remarks>
/// The index of an entry's cell is the index of the entry modulo the number of cells. So it is always the same cell, however far the view
/// jumps.
/// </remarks>
[Exposed]
public abstract class LoopingGrid : Behaviour
{
    private readonly RequestLoop changes;
    private bool isArrangeRequested;

    /// <summary>The initial position of the content. Stored, so that a copy of a scrolled list can be reset to it.</summary>
    [Stored] private Vector2? startPos;

    protected LoopingGrid() => changes = new RequestLoop(this, ArrangeNext);

    /// <summary>Fills a cell. Gets its object, its index, and the index of the entry to show.</summary>
    [Exposed] public Action<GameObject, int, int>? onInitializeItem { get; set; }

    /// <summary>The scroll view; by default, the nearest one among the parents.</summary>
    [Exposed] public ScrollView? mScroll;

    [Exposed] public int cell_x = 100;
    [Exposed] public int cell_y = 100;

    /// <summary>Whether cells outside the view are hidden.</summary>
    [Exposed] public bool cullContent = true;

    /// <summary>The index of the first entry of the whole list, in view or not.</summary>
    [Exposed] public int minIndex;
    /// <summary>The index after the last entry of the whole list, in view or not.</summary>
    [Exposed] public int maxIndex;

    [Exposed] public ArrangeType arrangeType;
    [Exposed] public StartConner startConner;

    /// <summary>Whether the list is endless: there is an entry for every index, also below 0.</summary>
    [Exposed] public bool isLoopMode;

    /// <summary>The number of cells in a line, which is a row or a column.</summary>
    [Exposed] public int ConstraintCount;

    [Stored] private protected List<LoopItem> Items { get; private set; } = [];

    private protected RectTransform Content => (RectTransform)Transform;

    private protected int CellsPerLine => Math.Max(1, ConstraintCount);

    /// <summary>The distance from one line of cells (row or column) to the next, in interface units.</summary>
    private protected float Pitch => Math.Max(1, Axis == 0 ? cell_x : cell_y);

    /// <summary>The length of the view along the scroll axis.</summary>
    private protected float ViewLength => (mScroll ? mScroll!.View : (RectTransform)Transform.Parent!).Rect.Size[Axis];

    /// <summary>The scroll axis: 0 for horizontal, 1 for vertical.</summary>
    private int Axis => arrangeType == ArrangeType.Horizontal ? 1 : 0;

    private CellGrid Grid => new(new Vector2(Math.Max(1, cell_x), Math.Max(1, cell_y)), CellsPerLine, arrangeType, startConner);

    // ---- For scripts -----------------------------------------------------------------------------------------

    /// <summary>Collects or creates the cells again, and fills them.</summary>
    [Exposed] public abstract void InitChildItems();

    [Exposed] public virtual void ClearChild() => Items.Clear();

    [Exposed]
    public void SetMinMaxIndex(int min, int max)
    {
        (minIndex, maxIndex) = (min, max);
        CreateCells();
    }

    /// <summary>Scrolls back to the beginning, and refills all cells.</summary>
    [Exposed]
    public void ResetPosition()
    {
        mScroll.OrNull()?.StopMovement();
        Content.AnchoredPosition = startPos ??= Content.AnchoredPosition;
        RePosition();
    }

    [Exposed] public void RePosition() => Arrange(isFresh: true);

    /// <summary>Calls <see cref="onInitializeItem"/> again for all cells that show an entry.</summary>
    [Exposed] public void RefreshChildData() => Arrange(isFresh: true);

    /// <summary>
    /// Returns the position of the line (row or column) that contains an entry: the centre of its first cell, relative to the corner that
    /// <see cref="startConner"/> selects.
    /// </summary>
    [Exposed]
    public Vector3 getRealShouldPos(int realIndex) =>
        Items.Count == 0 ? default : new Vector3(Grid.PositionOf(Grid.LineOf(realIndex) * CellsPerLine), 0);

    /// <summary>Returns the index of the cell that shows an entry when it is in view.</summary>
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

    /// <summary>Creates missing cells, in grids that create them on demand.</summary>
    private protected virtual void CreateCells()
    {
    }

    /// <summary>Removes <see cref="onInitializeItem"/>, so that the list doesn't keep a script's function in memory.</summary>
    internal void ClearListeners() => onInitializeItem = null;

    /// <summary>Scrolls so that the line of an entry is the first in view, or as near to it as the end of the list allows.</summary>
    private protected void MoveTo(int entry)
    {
        mScroll.OrNull()?.StopMovement();
        float distance = Grid.LineOf(entry) * Pitch;
        if (!isLoopMode) distance = Math.Clamp(distance, 0, Math.Max(0, Grid.SizeFor(maxIndex)[Axis] - ViewLength));
        var position = Content.AnchoredPosition;
        startPos ??= position;
        position[Axis] = startPos.Value[Axis] - (distance * Grid.Direction[Axis]);
        Content.AnchoredPosition = position;
    }

    /// <summary>Assigns the entries around the view to the cells, and fills the cells whose entry has changed.</summary>
    /// <param name="isFresh">Whether all cells are filled again.</param>
    /// <remarks>Requests that callbacks make meanwhile are handled after the current run.</remarks>
    private protected void Arrange(bool isFresh)
    {
        if (isFresh)
        {
            CreateCells();
            foreach (var item in Items) item.RealIndex = null;
        }

        isArrangeRequested = true;
        changes.Run();
    }

    private bool ArrangeNext()
    {
        if (!isArrangeRequested) return false;
        isArrangeRequested = false;
        var grid = Grid;
        Content.Pivot = grid.Origin;
        var (start, end) = FindView(grid);
        int first = FindFirstLine(grid, start) * CellsPerLine;
        Content.SetSize(grid.SizeFor(isLoopMode ? Math.Max(0, first + Items.Count) : maxIndex));
        for (int i = 0; i < Items.Count; i++)
        {
            var item = Items[i];
            int entry = first + CellOf(i - first);
            bool isNew = item.RealIndex != entry, exists = isLoopMode || (entry >= minIndex && entry < maxIndex);
            item.RealIndex = entry;
            if (!item.Object) continue;
            if (isNew) item.Put(grid);
            float position = grid.PositionOf(entry)[Axis] * grid.Direction[Axis];
            item.Show(exists && (!cullContent || (position > start - Pitch && position < end + Pitch)));
            if (isNew && exists) onInitializeItem?.Invoke(item.Object!.GameObject, i, entry);
        }

        return true;
    }

    /// <summary>Returns the index of the cell that shows an entry: the entry's index modulo the number of cells. Never negative.</summary>
    private int CellOf(int entry) => ((entry % Items.Count) + Items.Count) % Items.Count;

    /// <summary>Returns the visible range along the scroll axis, measured from the beginning of the list.</summary>
    private (float Start, float End) FindView(CellGrid grid)
    {
        var view = (mScroll ? mScroll!.View : (RectTransform)Transform.Parent!).RectIn(Transform);
        return grid.Direction[Axis] > 0 ? (view.Min[Axis], view.Max[Axis]) : (-view.Max[Axis], -view.Min[Axis]);
    }

    /// <summary>
    /// Returns the index of the first line that gets cells. Half of the spare lines lie before the view, half behind it, unless the list ends there.
    /// </summary>
    /// <param name="start">The beginning of the visible range.</param>
    private int FindFirstLine(CellGrid grid, float start)
    {
        int lines = Math.Max(1, Items.Count / CellsPerLine), inView = (int)MathF.Ceiling(ViewLength / Pitch) + 1;
        int first = (int)MathF.Floor(start / Pitch) - (Math.Max(0, lines - inView) / 2);
        return isLoopMode ? first : Math.Max(grid.LineOf(minIndex), Math.Min(first, grid.LineOf(maxIndex - 1) + 1 - lines));
    }
}
