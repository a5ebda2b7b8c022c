namespace Engine.Gui;

/// <summary>The state of a window of the developer interface that is kept between frames.</summary>
/// <param name="owner">The component that draws the window. Ids are unique only within a component.</param>
internal sealed class GuiWindow(Behaviour? owner, int id)
{
    private readonly List<GuiGroup> groups = [];
    private int groupsUsed;

    public Behaviour? Owner { get; } = owner;

    public int Id { get; } = id;

    public GuiPainter Painter { get; } = new();

    public Matrix4x4 Matrix { get; set; } = Matrix4x4.Identity;

    public Rect Place { get; set; }

    /// <summary>The distance that the window was dragged since it was last drawn. It is added to the position at the next drawing.</summary>
    public Vector2 Dragged { get; set; }

    public int LastFrame { get; set; }

    /// <summary>The drawing order: windows with higher values are on top.</summary>
    public int Order { get; set; }

    /// <summary>The id of the last control in this frame. The next control gets the following number.</summary>
    public int LastControlId { get; set; }

    /// <summary>The open layout groups, innermost on top.</summary>
    public Stack<GuiGroup> Open { get; } = new();

    public GuiGroup Group => Open.Peek();

    public void Begin(Rect room)
    {
        groupsUsed = 0;
        LastControlId = 0;
        Open.Clear();
        Enter(isRow: false, room, hasHeight: true);
    }

    /// <summary>Opens a layout group within the current one. Reuses the object of the last frame, which remembers the sizes.</summary>
    /// <param name="room">The area for the controls.</param>
    /// <param name="hasHeight">Whether the height of the area is given; otherwise it follows from the controls.</param>
    public GuiGroup Enter(bool isRow, Rect room, bool hasHeight)
    {
        if (groupsUsed == groups.Count) groups.Add(new GuiGroup());
        var group = groups[groupsUsed++];
        group.Begin(isRow, room, hasHeight);
        Open.Push(group);
        return group;
    }

    /// <summary>Closes all open groups but the outermost <paramref name="depth"/>, for example after an exception.</summary>
    public void CloseAll(int depth)
    {
        while (Open.Count > depth) Open.Pop().End();
    }
}
