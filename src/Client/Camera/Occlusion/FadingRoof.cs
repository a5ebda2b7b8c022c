using Engine.Rendering;

namespace KX.Game;

/// <summary>
/// The objects of one roof, which fade out together while they are between camera and hero. They still cast shadows, or sunlight would fill
/// the room.
/// </summary>
internal sealed class FadingRoof
{
    private readonly List<Renderer> renderers = [];
    private readonly List<ShadowCasting> shadows = [];
    private readonly MaterialFade look;
    private float alpha = 1;

    public FadingRoof(NeedHideObjList list)
    {
        foreach (var part in list.hideList)
        {
            if (part.OrNull()?.GetComponentInChildren<Renderer>() is not { } renderer) continue;
            renderers.Add(renderer);
            shadows.Add(renderer.ShadowCasting);
        }

        look = new MaterialFade(renderers);
    }

    /// <summary>Whether the roof is between camera and hero now, and so fades out instead of in.</summary>
    public bool BlocksView { get; set; }

    /// <summary>Continues to fade the roof out or in, which takes a second. Returns false when the roof is opaque.</summary>
    public bool Fade(float seconds)
    {
        float before = alpha;
        alpha = Mathx.MoveTowards(alpha, BlocksView ? 0 : 1, seconds);
        if (alpha != before) look.SetOpacity(alpha);
        if ((alpha <= 0) != (before <= 0)) KeepShadows(alpha <= 0);
        return alpha < 1;
    }

    /// <summary>Makes the roof opaque at once.</summary>
    public void MakeOpaque()
    {
        alpha = 1;
        look.SetOpacity(alpha);
        KeepShadows(false);
    }

    private void KeepShadows(bool only)
    {
        for (int i = 0; i < renderers.Count; i++)
            if (renderers[i]) renderers[i].ShadowCasting = only && shadows[i] != ShadowCasting.Off ? ShadowCasting.ShadowsOnly : shadows[i];
    }
}
