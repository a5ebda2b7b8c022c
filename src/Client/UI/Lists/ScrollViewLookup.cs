using Engine.Platform;
using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>Finds the scroll view to which a component belongs.</summary>
internal static class ScrollViewLookup
{
    /// <summary>Returns the scroll view on the component's object or the nearest parent with one. Without any, returns null, and logs that once.</summary>
    public static ScrollView? FindScrollView(this Component component)
    {
        var found = component.GetComponentInParent<ScrollView>(includeInactive: true);
        if (!found) MissingNames.Report("component", nameof(ScrollView), $"{component.GameObject.Name} ({component.GetType().Name})");
        return found;
    }
}
