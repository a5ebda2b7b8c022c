using Engine.Rendering;

namespace KX.Game;

/// <summary>Hides an object that blocks the camera's view, by fading it or disabling its renderers, and shows it again.</summary>
public sealed class RenderView : Behaviour
{
    /// <summary>Whether the object fades when it is hidden, instead of disappearing at once.</summary>
    public bool blendMode = true;

    /// <summary>Seconds in which the object fades out or in.</summary>
    public float duration = 0.3f;

    private readonly List<Renderer> renders = [];
    private readonly MaterialFade fade;
    private float speed;
    private float alpha = 1;
    private bool finish = true;

    public RenderView() => fade = new MaterialFade(renders);

    /// <summary>Begins to hide the object, or to show it again.</summary>
    public void StartHide(bool hide)
    {
        if (renders.Count == 0) return;
        if (!blendMode)
        {
            Enable(!hide);
            return;
        }

        // Nothing to do when the target is reached already. A fade that is reversed half way continues from the current opacity.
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
        fade.SetOpacity(alpha);
        finish = speed > 0 ? alpha >= 1 : alpha <= 0;
        if (alpha <= 0) Enable(false);
    }

    private void Enable(bool enabled)
    {
        foreach (var renderer in renders)
            if (renderer) renderer.Enabled = enabled;
    }
}
