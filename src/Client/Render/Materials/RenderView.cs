using Engine.Rendering;

namespace KX.Game;

/// <summary>Fades or switches off what stands in the camera's way, and brings it back.</summary>
public sealed class RenderView : Behaviour
{
    /// <summary>Fade instead of switching off.</summary>
    public bool blendMode = true;

    /// <summary>Seconds of a fade.</summary>
    public float duration = 0.3f;

    private readonly List<Renderer> renders = [];
    private readonly MaterialFade look;
    private float speed;
    private float alpha = 1;
    private bool finish = true;

    public RenderView() => look = new MaterialFade(renders);

    /// <summary>Begins to hide the object, or to show it again.</summary>
    public void StartHide(bool hide)
    {
        if (renders.Count == 0) return;
        if (!blendMode)
        {
            Enable(!hide);
            return;
        }

        // What is there already needs no way, and one that turns round half way goes on from where it is.
        finish = alpha == (hide ? 0 : 1);
        if (finish) return;
        Enable(true);
        speed = (hide ? -1 : 1) / MathF.Max(duration, 0.001f);
    }

    protected override void OnAdded() => GetComponentsInChildren(renders);

    protected override void OnFrame()
    {
        if (!blendMode || finish) return;
        alpha = Math.Clamp(alpha + (speed * Time.DeltaTime), 0, 1);
        look.Show(alpha);
        finish = speed > 0 ? alpha >= 1 : alpha <= 0;
        if (alpha <= 0) Enable(false);
    }

    private void Enable(bool enabled)
    {
        foreach (var renderer in renders)
            if (renderer) renderer.Enabled = enabled;
    }
}
