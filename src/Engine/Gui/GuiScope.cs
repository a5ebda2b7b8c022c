namespace Engine.Gui;

/// <summary>An open layout group. Disposing it closes the group.</summary>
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
