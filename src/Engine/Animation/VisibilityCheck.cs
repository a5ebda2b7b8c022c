using Engine.Rendering;

namespace Engine.Animation;

/// <summary>Checks whether any camera sees a figure, by the renderers below it.</summary>
internal sealed class VisibilityCheck
{
    /// <summary>The approximate number of frames between two searches for the renderers of a figure, which may gain and lose some.</summary>
    private const int FramesBetweenSearches = 30;

    private readonly List<Renderer> renderers = [];
    private int nextSearch;

    /// <summary>Whether the figure is in view. Without renderers it counts as visible.</summary>
    public bool IsInView(Component figure)
    {
        if (Time.FrameCount >= nextSearch) Search(figure);
        foreach (var renderer in renderers)
        {
            if (renderer.IsVisible) return true;
            if (renderer.IsDestroyed) nextSearch = 0;
        }

        return renderers.Count == 0 || nextSearch == 0;
    }

    private void Search(Component figure)
    {
        renderers.Clear();
        figure.GetComponentsInChildren(renderers, includeInactive: true);
        nextSearch = Time.FrameCount + FramesBetweenSearches + (figure.InstanceId % 8);
    }
}
