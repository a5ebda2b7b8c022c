namespace Engine.Gui;

/// <summary>A window of the developer interface, as it is remembered between frames.</summary>
/// <param name="Owner">The component whose number it is: others may use the same.</param>
internal sealed class GuiWindow(Behaviour? owner, int id)
{
    private readonly List<GuiGroup> groups = [];
    private int groupsUsed;

    public Behaviour? Owner { get; } = owner;

    public int Id { get; } = id;

    public GuiPainter Painter { get; } = new();

    public Matrix4x4 Matrix { get; set; } = Matrix4x4.Identity;

    public Rect Place { get; set; }

    /// <summary>How far the player has dragged it since its code last heard of it.</summary>
    public Vector2 Dragged { get; set; }

    public int LastFrame { get; set; }

    /// <summary>Higher ones lie over lower ones.</summary>
    public int Order { get; set; }

    /// <summary>Numbers the controls in the order in which they are drawn.</summary>
    public int ControlCount { get; set; }

    /// <summary>The groups that are open, innermost last.</summary>
    public Stack<GuiGroup> Open { get; } = new();

    public GuiGroup Group => Open.Peek();

    public void Begin(Rect room)
    {
        groupsUsed = 0;
        ControlCount = 0;
        Open.Clear();
        Enter(isRow: false, room, hasHeight: true);
    }

    /// <summary>Opens the next group. It is the same object that stood at this place in the last frame.</summary>
    public GuiGroup Enter(bool isRow, Rect room, bool hasHeight)
    {
        if (groupsUsed == groups.Count) groups.Add(new GuiGroup());
        var group = groups[groupsUsed++];
        group.Begin(isRow, room, hasHeight);
        Open.Push(group);
        return group;
    }

    /// <summary>Closes what code left open that ended early.</summary>
    public void CloseAll(int depth)
    {
        while (Open.Count > depth) Open.Pop().End();
    }
}
