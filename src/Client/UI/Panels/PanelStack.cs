using KX.Const;
using KX.Core;

namespace KX.Manager;

/// <summary>The open panels: a stack of normal ones, where a panel may hide the one below it, and a list of fixed ones.</summary>
/// <remarks>Notifies the panels when they are shown, hidden or closed. <see cref="PanelLoader"/> loads and removes them.</remarks>
internal sealed class PanelStack
{
    /// <summary>The panel that covers the screen while a scene is loaded. It stays open when all panels are closed.</summary>
    private const string LOADING_NAME = "loading_panel";

    /// <summary>Maps each hidden panel to what hides it: an open panel, or the request for one that is still loading.</summary>
    private readonly Dictionary<UIView, object> hiders = [];

    /// <summary>The panels whose <see cref="UIView.OnDestroyUI"/> is running. They already count as closed.</summary>
    private readonly List<UIView> closing = [];

    /// <summary>The stack of normal panels, the lowest one first.</summary>
    public List<UIView> Normal { get; } = [];

    /// <summary>The fixed panels, which are not part of the stack, in the order in which they were opened.</summary>
    public List<UIView> Fixed { get; } = [];

    public UIView? Top => FindLastOpen(Normal);

    /// <summary>
    /// The panel that receives the Escape key, unless a message box is open: the last fixed panel, or else the top of the stack. Its scripts may pass
    /// the key on.
    /// </summary>
    public UIView? Foremost => FindLastOpen(Fixed) ?? Top;

    public UIView? FindNormal(string name) => Normal.FindLast(view => IsOpen(view) && view.Name == name);

    public bool Contains(UIView panel) => IsOpen(panel) && (Normal.Contains(panel) || Fixed.Contains(panel));

    /// <summary>Returns the open fixed panel of this name, or null. Always null for message boxes, of which several may be open.</summary>
    public UIView? FindFixed(string name) => AllowsMultiple(name) ? null : Fixed.Find(view => IsOpen(view) && view.Name == name);

    // ---- Opening ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Brings an open normal panel to the top, and shows it if another one covered or hid it. Returns false when no panel of this name is open.
    /// </summary>
    /// <param name="openType">UI_OPEN_DESTROY closes the former top, UI_OPEN_HIDE hides it; others leave it open.</param>
    public bool TryRaise(string name, int openType)
    {
        if (FindNormal(name) is not { } panel) return false;
        if (panel != Top) Add(panel, openType);
        else if (!hiders.Remove(panel)) return true;
        if (Contains(panel) && !hiders.ContainsKey(panel)) panel.Show();
        return true;
    }

    /// <summary>Closes or hides the top panel before another one is loaded. Also closes the panel that the top panel had hidden.</summary>
    /// <param name="request">Identifies the load. Call <see cref="ShowHiddenBy"/> with it at the end of the load, even a failed or cancelled one.</param>
    /// <param name="openType">UI_OPEN_DESTROY closes the top, UI_OPEN_HIDE hides it; others change nothing.</param>
    public void CloseOrHideTop(object request, int openType) => CloseOrHide(Top, request, openType);

    /// <summary>Puts a panel on top of the stack, or moves it there. Closes the panel that it had hidden before.</summary>
    /// <param name="openType">
    /// UI_OPEN_DESTROY closes the former top, UI_OPEN_HIDE hides it; others leave it open. The first two also close the panel that it had hidden.
    /// </param>
    public void Add(UIView panel, int openType)
    {
        hiders.Remove(panel);
        Normal.Remove(panel);
        var top = Top;
        Normal.Add(panel);
        MoveToFront(panel);
        CloseOrHide(top, panel, openType);
    }

    /// <summary>Closes or hides the former top panel, and closes what it or the new hider had hidden before.</summary>
    /// <remarks>Scripts are called only after the stack is complete, since they may open and close panels.</remarks>
    private void CloseOrHide(UIView? top, object hider, int openType)
    {
        if (openType is not (GameConst.UI_OPEN_DESTROY or GameConst.UI_OPEN_HIDE)) top = null;
        UIView[] obsolete = [.. hiders.Keys.Where(panel => hiders[panel] == hider || hiders[panel].Equals(top))];
        if (top && openType == GameConst.UI_OPEN_HIDE)
        {
            bool wasVisible = !hiders.ContainsKey(top);
            hiders[top] = hider;
            if (wasVisible) top.HideUI(false);
        }

        foreach (var panel in obsolete)
            if (hiders.ContainsKey(panel)) Close(panel, false);
        if (top && openType == GameConst.UI_OPEN_DESTROY) Close(top, false);
    }

    /// <summary>Draws a panel in front of the other normal ones on its layer.</summary>
    private void MoveToFront(UIView panel)
    {
        panel.Transform.SiblingIndex = Normal.Count;
        // The count alone is too low when closed panels are kept in memory: they are siblings, too.
        foreach (var other in Normal)
            if (other && other.Transform.Parent == panel.Transform.Parent) panel.Transform.SiblingIndex = Math.Max(panel.Transform.SiblingIndex, other.Transform.SiblingIndex);
    }

    /// <summary>Adds a fixed panel. Returns false when one of this name is open, unless it is a message box.</summary>
    public bool TryAddFixed(UIView panel)
    {
        if (FindFixed(panel.Name)) return false;
        Fixed.Add(panel);
        return true;
    }

    // ---- Closing ---------------------------------------------------------------------------------------------

    /// <summary>Closes a panel through its scripts, after showing the one that it hid. Returns false when the panel isn't open.</summary>
    /// <param name="force">Passed to the panel's scripts.</param>
    public bool Close(UIView panel, bool force)
    {
        if (closing.Contains(panel)) return true;
        if (!Normal.Contains(panel) && !Fixed.Contains(panel)) return false;
        closing.Add(panel);
        try
        {
            ShowHiddenBy(panel);
            panel.OnDestroyUI(force);
        }
        finally
        {
            closing.Remove(panel);
        }

        return true;
    }

    public void CloseNormal() => CloseAll(Normal);

    public void CloseFixed() => CloseAll(Fixed);

    /// <summary>
    /// Removes a panel from the stack of normal panels or the list of fixed ones. Call <see cref="ShowHiddenBy"/> afterwards, since scripts can remove
    /// a panel without closing it first.
    /// </summary>
    public void Remove(UIView panel)
    {
        hiders.Remove(panel);
        closing.Remove(panel);
        if (!Normal.Remove(panel)) Fixed.Remove(panel);
    }

    /// <summary>Closes panels from the top down, except the loading screen. Closing one may close others, too.</summary>
    private void CloseAll(List<UIView> panels)
    {
        for (int i = panels.Count - 1; i >= 0; i = Math.Min(i, panels.Count) - 1)
            if (panels[i] is var panel && panel && panel.Name != LOADING_NAME) Close(panel, true);
    }

    /// <summary>Shows the panels again that were hidden by a panel that closes, or by a request that has ended.</summary>
    public void ShowHiddenBy(object hider)
    {
        foreach (var panel in hiders.Keys.ToArray())
            if (hiders.GetValueOrDefault(panel) == hider && hiders.Remove(panel) && panel) panel.Show();
    }

    // ---- Queries ---------------------------------------------------------------------------------------------

    /// <summary>Whether <see cref="UIView.OnDestroyUI"/> of a panel is running.</summary>
    public bool IsClosing(UIView panel) => closing.Contains(panel);

    private bool IsOpen(UIView panel) => panel && !closing.Contains(panel);

    /// <summary>Returns the last open panel of a list, hidden or not, or null. Allocates no delegate, since scripts call it every frame.</summary>
    private UIView? FindLastOpen(List<UIView> panels)
    {
        for (int i = panels.Count - 1; i >= 0; i--)
            if (IsOpen(panels[i])) return panels[i];
        return null;
    }

    /// <summary>
    /// Whether closing all panels cancels the loading of a panel with this name. Not for the loading screen, and not for message boxes: a routine may
    /// wait for their answer.
    /// </summary>
    public static bool IsCancelledByCloseAll(string name) => name != LOADING_NAME && !AllowsMultiple(name);

    private static bool AllowsMultiple(string name) => name is "message_box" or MessageBox.PanelName;
}
