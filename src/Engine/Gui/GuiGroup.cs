namespace Engine.Gui;

/// <summary>A layout group: places controls in a row or column while they are drawn.</summary>
/// <remarks>
/// When a control is drawn, the sizes of the later ones are unknown. So the group takes those of the last frame to compute the height of a row, and
/// the space for controls that stretch.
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

    /// <summary>The area for the controls, in the units of the window. In a scroll view, it moves with the scroll position.</summary>
    public Rect ContentArea { get; private set; }

    /// <summary>Whether the height of the group is given. Otherwise it follows from its controls.</summary>
    public bool HasHeight { get; private set; }

    public float Length => cursor - (count > 0 ? Gap : 0);

    /// <summary>The size of the largest control so far, across the layout direction.</summary>
    public float Breadth => breadth;

    // ---- Frame and scrolling ---------------------------------------------------------------------------------

    public GuiStyle? Style { get; set; }

    public Color Background { get; set; }

    public int BoxMark { get; set; }

    public Rect Outer { get; set; }

    public bool IsScroll { get; set; }

    /// <summary>Whether the group has a position of its own, and takes no space in the group that contains it.</summary>
    public bool IsFloating { get; set; }

    /// <summary>The content length of a scroll view in the last frame.</summary>
    public float LastLength { get; set; }

    public void Begin(bool isRow, Rect room, bool hasHeight)
    {
        if (isRow != IsRow) lastFixed = lastStretching = 0;
        (IsRow, ContentArea, HasHeight) = (isRow, room, hasHeight);
        (cursor, fixedLength, stretching, breadth, count) = (0, 0, 0, 0, 0);
        (Style, IsScroll, IsFloating, Outer) = (null, false, false, room);
    }

    public void MoveTo(float y) => ContentArea = ContentArea with { Y = y };

    public void End()
    {
        (lastFixed, lastStretching, lastBreadth) = (fixedLength + (Math.Max(0, count - 1) * Gap), stretching, breadth);
    }

    /// <summary>Returns the rectangle for the next control.</summary>
    /// <param name="size">The size that the control needs; <see cref="Immediate.Fill"/> stretches it along an axis.</param>
    public Rect Next(Vector2 size)
    {
        int axis = IsRow ? 0 : 1;
        float length = size[axis], across = size[1 - axis], wide = ContentArea.Size[1 - axis];
        if (length < 0)
        {
            stretching++;
            float left = ContentArea.Size[axis] - lastFixed;
            length = lastStretching == 0 ? left : MathF.Max(0, left / lastStretching);
        }
        else
        {
            fixedLength += length;
        }

        // In a row, controls have the height of the row or else of the highest control. In a column, they are stretched only on request.
        if (IsRow) across = HasHeight ? wide : MathF.Max(across, lastBreadth);
        else if (across < 0) across = wide;
        breadth = MathF.Max(breadth, IsRow ? size.Y : across);
        var rect = IsRow
            ? new Rect(ContentArea.X + cursor, ContentArea.Y, length, across)
            : new Rect(ContentArea.X, ContentArea.Y + cursor, across, length);
        cursor += length + Gap;
        count++;
        return rect;
    }

    /// <summary>Enlarges the group by the height of a nested group, which is known only when the nested one ends.</summary>
    public void Grow(float height)
    {
        if (IsRow)
        {
            breadth = MathF.Max(breadth, height);
            return;
        }

        fixedLength += height;
        cursor += height;
    }
}
