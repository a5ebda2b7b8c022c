using Engine.Rendering;

namespace Engine.Animation;

/// <summary>Checks whether any camera sees a figure, by the renderers below it.</summary>
internal sealed class ViewWatch
{
    /// <summary>The interval for searching the figure's renderers again, since these change while it exists.</summary>
    private const int FramesBetweenLooks = 30;

    private readonly List<Renderer> renderers = [];
    private int nextLook;

    /// <summary>Whether the figure is in view. Without renderers it counts as visible.</summary>
    public bool IsInView(Component figure)
    {
        if (Time.FrameCount >= nextLook) Look(figure);
        foreach (var renderer in renderers)
        {
            if (renderer.IsVisible) return true;
            if (renderer.IsDestroyed) nextLook = 0;
        }

        return renderers.Count == 0 || nextLook == 0;
    }

    private void Look(Component figure)
    {
        renderers.Clear();
        figure.GetComponentsInChildren(renderers, includeInactive: true);
        nextLook = Time.FrameCount + FramesBetweenLooks + (figure.InstanceId % 8);
    }
}
