namespace Engine.Gui;

/// <summary>A group that is open until it is disposed.</summary>
public readonly ref struct GuiScope
{
    private readonly GuiWindow window;
    private readonly int depth;

    internal GuiScope(GuiWindow window)
    {
        this.window = window;
        depth = window.Open.Count;
    }

    public void Dispose()
    {
        if (window is null) return;
        window.CloseAll(depth);
        Immediate.EndGroup(window);
    }
}
