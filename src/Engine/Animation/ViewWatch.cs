using Engine.Rendering;

namespace Engine.Animation;

/// <summary>Knows whether any camera sees a figure, by the renderers below it.</summary>
internal sealed class ViewWatch
{
    /// <summary>Figures are put together and taken apart while they live, so their renderers are looked for again from time to time.</summary>
    private const int FramesBetweenLooks = 30;

    private readonly List<Renderer> renderers = [];
    private int nextLook;

    /// <summary>A figure without renderers counts as seen: nothing else could tell.</summary>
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
