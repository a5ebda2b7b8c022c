using Engine.UI;
using KX.Const;
using KX.Core;

namespace KX.Manager;

/// <summary>Assigns sorting orders to panels that have a canvas of their own.</summary>
internal sealed class PanelDepths
{
    private const int Step = 5;

    private int next = GameConst.LOWEST_PANEL_DEPTH;

    /// <summary>
    /// Gives a panel the next higher sorting order, if it has a canvas of its own. When the sorting orders are used up, renumbers all panels in
    /// their current order.
    /// </summary>
    /// <param name="all">The panels that are open or may be opened again.</param>
    public void BringToFront(UIView? panel, IEnumerable<UIView> all)
    {
        if (!SetSortingOrder(panel, next)) return;
        next += Step;
        if (next <= GameConst.HIGHEST_PANEL_DEPTH) return;
        next = GameConst.LOWEST_PANEL_DEPTH;
        var canvases = all.Select(static other => other.OrNull()?.GetComponent<Canvas>()).OfType<Canvas>();
        foreach (var canvas in canvases.OrderBy(static canvas => canvas.SortingOrder).ToArray())
        {
            canvas.SortingOrder = next;
            next += Step;
        }
    }

    public static bool SetSortingOrder(UIView? panel, int depth)
    {
        if (panel.OrNull()?.GetComponent<Canvas>() is not { } canvas) return false;
        canvas.OverrideSorting = true;
        canvas.SortingOrder = depth;
        return true;
    }
}
