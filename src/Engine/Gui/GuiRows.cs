namespace Engine.Gui;

/// <summary>Enumerates the visible rows of a long list (virtualized list).</summary>
public ref struct GuiRows
{
    /// <summary>The number of control ids reserved for each row, so that controls keep their id when the list is scrolled.</summary>
    private const int ControlsPerRow = 32;

    private readonly GuiWindow window;
    private readonly GuiScope scope;
    private readonly Rect list;
    private readonly int count;
    private readonly int end;
    private readonly int firstControl;
    private int row;

    internal GuiRows(GuiWindow window, GuiScope scope, Rect list, Rect view, int count)
    {
        this.scope = scope;
        (this.window, this.list, this.count) = (window, list, count);
        firstControl = window.LastControlId;
        row = Math.Max(0, (int)((view.Y - list.Y) / RowHeight)) - 1;
        end = Math.Min(count, (int)MathF.Ceiling((view.YMax - list.Y) / RowHeight));
    }

    public readonly (int Index, Rect Place) Current => (row, list with { Y = list.Y + (row * RowHeight), Height = RowHeight });

    private readonly float RowHeight => list.Height / Math.Max(1, count);

    public readonly GuiRows GetEnumerator() => this;

    public bool MoveNext()
    {
        if (++row >= end) return false;
        window.LastControlId = firstControl + (row * ControlsPerRow);
        return true;
    }

    public readonly void Dispose()
    {
        window.LastControlId = firstControl + (count * ControlsPerRow);
        scope.Dispose();
    }
}
