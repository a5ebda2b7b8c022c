namespace Engine.Gui;

/// <summary>Puts controls beside or below each other while they are being drawn.</summary>
/// <remarks>
/// Nothing can look ahead at what is yet to come, so a group remembers how much room its parts took in the last frame: that
/// tells how much is left for those that stretch, and how high a row is.
/// </remarks>
internal sealed class GuiGroup
{
    public const float Gap = 4;

    private float lastFixed;
    private int lastStretching;
    private float lastBreadth;
    private float fixedLength;
    private int stretching;
    private float breadth;
    private float cursor;
    private int count;

    public bool IsRow { get; private set; }

    /// <summary>Where the parts go.</summary>
    public Rect Room { get; private set; }

    /// <summary>Whether the height of the room is set. Otherwise the parts make it.</summary>
    public bool HasHeight { get; private set; }

    public float Length => cursor - (count > 0 ? Gap : 0);

    /// <summary>How far the parts reach across the direction in which they follow each other.</summary>
    public float Breadth => breadth;

    // ---- What surrounds the parts ----------------------------------------------------------------------------

    public GuiStyle? Style { get; set; }

    public int BoxMark { get; set; }

    public Rect Outer { get; set; }

    public bool IsScroll { get; set; }

    /// <summary>How long the content of a scroll view was in the last frame.</summary>
    public float LastLength { get; set; }

    public void Begin(bool isRow, Rect room, bool hasHeight)
    {
        if (isRow != IsRow) lastFixed = lastStretching = 0;
        (IsRow, Room, HasHeight) = (isRow, room, hasHeight);
        (cursor, fixedLength, stretching, breadth, count) = (0, 0, 0, 0, 0);
        (Style, IsScroll, Outer) = (null, false, room);
    }

    public void MoveTo(float y) => Room = Room with { Y = y };

    public void End()
    {
        (lastFixed, lastStretching, lastBreadth) = (fixedLength + (Math.Max(0, count - 1) * Gap), stretching, breadth);
    }

    /// <summary>Finds the place of the next part.</summary>
    /// <param name="size">What it needs; <see cref="Immediate.Fill"/> stretches it along an axis.</param>
    public Rect Next(Vector2 size)
    {
        int axis = IsRow ? 0 : 1;
        float length = size[axis], across = size[1 - axis], wide = Room.Size[1 - axis];
        if (length < 0)
        {
            stretching++;
            float left = Room.Size[axis] - lastFixed;
            length = lastStretching == 0 ? left : MathF.Max(0, left / lastStretching);
        }
        else
        {
            fixedLength += length;
        }

        // In a row everything is as high as the row, or else the highest; in a column as wide as the column.
        if (IsRow) across = HasHeight ? wide : MathF.Max(across, lastBreadth);
        else if (across < 0) across = wide;
        breadth = MathF.Max(breadth, IsRow ? size.Y : across);
        var place = IsRow
            ? new Rect(Room.X + cursor, Room.Y, length, across)
            : new Rect(Room.X, Room.Y + cursor, across, length);
        cursor += length + Gap;
        count++;
        return place;
    }

    /// <summary>Takes note of how long a part turned out to be that was begun without a length.</summary>
    public void Grow(float length, float across)
    {
        fixedLength += length;
        cursor += length;
        breadth = MathF.Max(breadth, across);
    }
}
