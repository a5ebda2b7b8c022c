namespace KX.Utility;

/// <summary>The order in which a grid fills its cells.</summary>
[Exposed]
public enum ArrangeType
{
    /// <summary>Row by row: the grid grows vertically.</summary>
    Horizontal = 0,

    /// <summary>Column by column: the grid grows horizontally.</summary>
    Vertical = 1,
}

/// <summary>The corner of a grid that contains its first cell.</summary>
[Exposed]
public enum StartConner
{
    UpLeft = 0,
    UpRight = 1,
    LowLeft = 2,
    LowRight = 3,
}

/// <summary>The layout of a grid. Positions are relative to the corner that contains the first cell.</summary>
/// <param name="Cell">The width and height of a cell.</param>
/// <param name="CellsPerLine">The number of cells in a line, which is a row or a column.</param>
internal readonly record struct CellGrid(Vector2 Cell, int CellsPerLine, ArrangeType Along, StartConner Corner)
{
    /// <summary>The direction from one column to the next (X) and from one row to the next (Y), 1 or -1 each.</summary>
    public Vector2 Direction => new(Corner is StartConner.UpLeft or StartConner.LowLeft ? 1 : -1, Corner is StartConner.LowLeft or StartConner.LowRight ? 1 : -1);

    /// <summary>The corner that contains the first cell, as a point of the grid's rectangle from (0, 0) to (1, 1).</summary>
    public Vector2 Origin => (Vector2.One - Direction) / 2;

    private int LineLength => Math.Max(1, CellsPerLine);

    /// <summary>Returns the index of the line (row or column) that contains an entry.</summary>
    public int LineOf(int entry) => (int)Math.Floor((double)entry / LineLength);

    /// <summary>
    /// Returns the centre of an entry's cell, relative to the corner that contains the first cell. Negative entries lie before the first
    /// line.
    /// </summary>
    public Vector2 PositionOf(int entry)
    {
        int line = LineOf(entry), at = entry - (line * LineLength);
        var (column, row) = Along == ArrangeType.Horizontal ? (at, line) : (line, at);
        return Direction * Cell * new Vector2(column + 0.5f, row + 0.5f);
    }

    /// <summary>Returns the size of a grid with this many entries. An incomplete last line takes the space of a whole one.</summary>
    public Vector2 SizeFor(int entries)
    {
        int lines = (entries + LineLength - 1) / LineLength;
        return Cell * (Along == ArrangeType.Horizontal ? new Vector2(LineLength, lines) : new Vector2(lines, LineLength));
    }
}
