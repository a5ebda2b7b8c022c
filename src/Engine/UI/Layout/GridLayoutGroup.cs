namespace Engine.UI.Layout;

/// <summary>Arranges its children in a grid of equal cells.</summary>
[Exposed]
public class GridLayoutGroup : LayoutGroup
{
    [Exposed, Stored] public Vector2 CellSize { get; set => Change(ref field, value); } = new(100);

    [Exposed, Stored] public Vector2 Spacing { get; set => Change(ref field, value); }

    [Exposed, Stored] public GridConstraint Constraint { get; set => Change(ref field, value); }

    /// <summary>The number of columns or rows, if one of them is fixed.</summary>
    [Exposed, Stored] public int ConstraintCount { get; set => Change(ref field, Math.Max(1, value)); } = 2;

    /// <summary>Whether rows or columns are filled first.</summary>
    [Exposed, Stored] public GridAxis StartAxis { get; set => Change(ref field, value); }

    [Exposed, Stored] public bool FromRight { get; set => Change(ref field, value); }

    [Exposed, Stored] public bool FromBottom { get; set => Change(ref field, value); }

    public override void CalculateHorizontalInput()
    {
        base.CalculateHorizontalInput();
        int count = LaidOut.Count;
        var (min, preferred) = Constraint switch
        {
            GridConstraint.FixedColumns => (ConstraintCount, ConstraintCount),
            GridConstraint.FixedRows => (DivideUp(count, ConstraintCount), DivideUp(count, ConstraintCount)),
            _ => (1, (int)MathF.Ceiling(MathF.Sqrt(count))),
        };
        SetLayoutSizes(0, Padding.Across + Room(0, min), Padding.Across + Room(0, preferred), -1);
    }

    public override void CalculateVerticalInput()
    {
        int rows = Constraint switch
        {
            GridConstraint.FixedColumns => DivideUp(LaidOut.Count, ConstraintCount),
            GridConstraint.FixedRows => ConstraintCount,
            _ => DivideUp(LaidOut.Count, FittingCells(0)),
        };
        float height = Padding.Upright + Room(1, rows);
        SetLayoutSizes(1, height, height, -1);
    }

    /// <summary>Sets only the widths of the children. Their positions can depend on the height, so <see cref="SetVertical"/> sets them.</summary>
    public override void SetHorizontal()
    {
        foreach (var child in LaidOut) PlaceChild(child, 0, 0, CellSize.X);
    }

    public override void SetVertical()
    {
        var (columns, rows) = CountCells();
        var start = new Vector2(GetStart(0, Room(0, columns)), GetStart(1, Room(1, rows)));
        for (int i = 0; i < LaidOut.Count; i++)
        {
            var (column, row) = StartAxis == GridAxis.Horizontal ? (i % columns, i / columns) : (i / rows, i % rows);
            if (FromRight) column = columns - 1 - column;
            if (FromBottom) row = rows - 1 - row;
            PlaceChild(LaidOut[i], 0, start.X + ((CellSize.X + Spacing.X) * column), CellSize.X);
            PlaceChild(LaidOut[i], 1, start.Y + ((CellSize.Y + Spacing.Y) * row), CellSize.Y);
        }
    }

    /// <summary>Returns the number of columns and rows that the children occupy.</summary>
    private (int Columns, int Rows) CountCells()
    {
        int count = Math.Max(1, LaidOut.Count);
        int line = (Constraint, StartAxis) switch
        {
            (GridConstraint.FixedColumns, GridAxis.Horizontal) => ConstraintCount,
            (GridConstraint.FixedColumns, _) => DivideUp(count, ConstraintCount),
            (GridConstraint.FixedRows, GridAxis.Vertical) => ConstraintCount,
            (GridConstraint.FixedRows, _) => DivideUp(count, ConstraintCount),
            (_, GridAxis.Horizontal) => FittingCells(0),
            _ => FittingCells(1),
        };
        line = Math.Min(line, count);
        return StartAxis == GridAxis.Horizontal ? (line, DivideUp(count, line)) : (DivideUp(count, line), line);
    }

    private int FittingCells(int axis)
    {
        float room = RectTransform.Rect.Size[axis] - (axis == 0 ? Padding.Across : Padding.Upright);
        float pitch = CellSize[axis] + Spacing[axis];
        return pitch <= 0 ? int.MaxValue : Math.Max(1, (int)((room + Spacing[axis] + 0.001f) / pitch));
    }

    private float Room(int axis, int cells) => cells == 0 ? 0 : ((CellSize[axis] + Spacing[axis]) * cells) - Spacing[axis];

    private static int DivideUp(int count, int by) => count == 0 ? 0 : ((count - 1) / by) + 1;
}

/// <summary>Whether a grid has a fixed number of columns or rows. The values are stored.</summary>
[Exposed]
public enum GridConstraint
{
    Flexible = 0,
    FixedColumns = 1,
    FixedRows = 2,
}

/// <summary>The direction in which a grid is filled first. The values are stored.</summary>
[Exposed]
public enum GridAxis
{
    Horizontal = 0,
    Vertical = 1,
}
