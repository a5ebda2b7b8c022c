namespace KX.Utility;

/// <summary>What a grid fills first.</summary>
[Exposed]
public enum ArrangeType
{
    /// <summary>A row, then the next: the grid grows upright.</summary>
    Horizontal = 0,

    /// <summary>A column, then the next: the grid grows sideways.</summary>
    Vertical = 1,
}

/// <summary>Where the first cell of a grid lies.</summary>
[Exposed]
public enum StartConner
{
    UpLeft = 0,
    UpRight = 1,
    LowLeft = 2,
    LowRight = 3,
}

/// <summary>Where the cells of a grid lie. Places are counted from the corner that the grid begins in.</summary>
/// <param name="Across">Cells in a line.</param>
internal readonly record struct CellGrid(Vector2 Cell, int Across, ArrangeType Along, StartConner Corner)
{
    /// <summary>From one column to the next, and from one row to the next.</summary>
    public Vector2 Direction => new(Corner is StartConner.UpLeft or StartConner.LowLeft ? 1 : -1, Corner is StartConner.LowLeft or StartConner.LowRight ? 1 : -1);

    /// <summary>The corner that the grid begins in, as a point of its rectangle.</summary>
    public Vector2 Origin => (Vector2.One - Direction) / 2;

    private int Line => Math.Max(1, Across);

    /// <summary>The line in which an entry lies.</summary>
    public int LineOf(int entry) => (int)Math.Floor((double)entry / Line);

    /// <summary>The middle of an entry's cell. Entries below 0 lie before the first line.</summary>
    public Vector2 PlaceOf(int entry)
    {
        int line = LineOf(entry), at = entry - (line * Line);
        var (column, row) = Along == ArrangeType.Horizontal ? (at, line) : (line, at);
        return Direction * Cell * new Vector2(column + 0.5f, row + 0.5f);
    }

    /// <summary>The room for so many entries: as long as their lines.</summary>
    public Vector2 SizeFor(int entries)
    {
        int lines = (entries + Line - 1) / Line;
        return Cell * (Along == ArrangeType.Horizontal ? new Vector2(Line, lines) : new Vector2(lines, Line));
    }
}
