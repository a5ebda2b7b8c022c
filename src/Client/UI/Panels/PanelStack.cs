using KX.Const;
using KX.Core;

namespace KX.Manager;

/// <summary>Which panels are open: normal ones on a stack, where one may hide the one below it, and fixed ones beside that.</summary>
/// <remarks>It tells the panels what becomes of them. Where they come from and go to is the loader's matter.</remarks>
internal sealed class PanelStack
{
    /// <summary>The panel that covers a loading scene. It goes only when it is told to by name.</summary>
    private const string LOADING_NAME = "loading_panel";

    /// <summary>From a panel to the one that it hid when it was opened.</summary>
    private readonly Dictionary<UIView, UIView> hidden = [];

    /// <summary>The stack, the lowest panel first.</summary>
    public List<UIView> Normal { get; } = [];

    /// <summary>In the order in which they came.</summary>
    public List<UIView> Fixed { get; } = [];

    public UIView? Top => Normal.FindLast(static view => view);

    /// <summary>The panel that hears of Escape: the last fixed one, which may hand it on.</summary>
    public UIView? Foremost => Fixed.FindLast(static view => view) ?? Top;

    public UIView? FindNormal(string name) => Normal.FindLast(view => view && view.Name == name);

    /// <summary>Finds a fixed panel of which there is only one.</summary>
    public UIView? FindFixed(string name) => MayRepeat(name) ? null : Fixed.Find(view => view && view.Name == name);

    // ---- Opening ---------------------------------------------------------------------------------------------

    /// <summary>Makes way on the stack. False when there is no panel of this name yet that could come to the top.</summary>
    public bool TryRaise(string name, int openType)
    {
        if (Top.OrNull()?.Name == name) return true;
        var known = FindNormal(name);
        TakeOut(known);
        MakeWay(openType);
        if (!known) return false;
        Add(known, openType);
        known.OnShow();
        return true;
    }

    /// <summary>Brings an open panel to the top, and leaves the others as they are.</summary>
    public void Raise(UIView panel, int openType)
    {
        if (panel == Top) return;
        TakeOut(panel);
        Add(panel, openType);
        panel.OnShow();
    }

    /// <summary>Puts a panel on top.</summary>
    public void Add(UIView panel, int openType)
    {
        if (openType == GameConst.UI_OPEN_HIDE && Top.OrNull() is { } below)
        {
            Part(panel);
            Part(below);
            hidden[panel] = below;
        }

        Normal.Add(panel);
        panel.Transform.SiblingIndex = Normal.Count;
    }

    /// <summary>False when there is one of its name already, and may be only one.</summary>
    public bool TryAddFixed(UIView panel)
    {
        if (FindFixed(panel.Name)) return false;
        Fixed.Add(panel);
        return true;
    }

    // ---- Closing ---------------------------------------------------------------------------------------------

    /// <summary>Has a panel close itself. The one that it hid is seen again. False when it isn't open.</summary>
    public bool Close(UIView panel, bool force)
    {
        if (!Normal.Contains(panel) && !Fixed.Contains(panel)) return false;
        if (hidden.Remove(panel, out var below) && below) below.Show();
        panel.OnDestroyUI(force);
        return true;
    }

    public void CloseNormal() => CloseAll(Normal);

    public void CloseFixed() => CloseAll(Fixed);

    /// <summary>Forgets a panel that has closed itself.</summary>
    public void Remove(UIView panel)
    {
        Part(panel);
        if (!Normal.Remove(panel)) Fixed.Remove(panel);
    }

    /// <summary>From the top down. A closing may take others with it.</summary>
    private void CloseAll(List<UIView> panels)
    {
        for (int i = panels.Count - 1; i >= 0; i = Math.Min(i, panels.Count) - 1)
            if (panels[i] is var panel && panel && panel.Name != LOADING_NAME) Close(panel, true);
    }

    // ---- Who hid whom ----------------------------------------------------------------------------------------

    /// <summary>Closes or hides the panel on top, as the new one wants it.</summary>
    private void MakeWay(int openType)
    {
        if (openType is not (GameConst.UI_OPEN_DESTROY or GameConst.UI_OPEN_HIDE) || Top is not { } top) return;
        if (hidden.Remove(top, out var below) && below) Close(below, false);
        if (openType == GameConst.UI_OPEN_DESTROY) Close(top, false);
        else top.HideUI(false);
    }

    /// <summary>Takes a panel off the stack that is about to go on top. What it hid goes for good.</summary>
    private void TakeOut(UIView? panel)
    {
        if (!panel) return;
        if (hidden.Remove(panel, out var below) && below) Close(below, false);
        Part(panel);
        Normal.Remove(panel);
    }

    /// <summary>Lets a panel neither hide another one nor be hidden by one.</summary>
    private void Part(UIView panel)
    {
        hidden.Remove(panel);
        foreach (var (above, below) in hidden)
            if (below == panel) hidden.Remove(above);
    }

    private static bool MayRepeat(string name) => name is "message_box" or MessageBox.PanelName;
}
