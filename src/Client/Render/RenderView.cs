using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Fades or switches off what stands in the camera's way, and brings it back.</summary>
public sealed class RenderView : Behaviour
{
    private const int SourceAlpha = 5;
    private const int OneMinusSourceAlpha = 10;
    private const int SeeThroughQueue = 3000;

    private static readonly PropertyId mainColor = "_MainColor";

    /// <summary>Fade instead of switching off.</summary>
    public bool blendMode = true;

    /// <summary>Seconds of a fade.</summary>
    public float duration = 0.3f;

    private readonly List<Renderer> renders = [];
    private readonly List<Material> materials = [];
    private float speed;
    private float alpha = 1;
    private bool finish = true;

    /// <summary>Begins to hide the object, or to show it again.</summary>
    public void StartHide(bool hide)
    {
        if (renders.Count == 0) return;
        if (blendMode) SetBlending(true);
        else Enable(!hide);

        // One that turns round half way goes on from where it is.
        if (finish) alpha = hide ? 1 : 0;
        finish = false;
        speed = (hide ? -1 : 1) / duration;
    }

    protected override void OnAdded() => GetComponentsInChildren(renders);

    protected override void OnFrame()
    {
        if (!blendMode || finish) return;
        alpha = Math.Clamp(alpha + (speed * Time.DeltaTime), 0, 1);
        foreach (var material in materials) material.SetColor(mainColor, material.GetColor(mainColor).WithAlpha(alpha));

        finish = speed > 0 ? alpha >= 1 : alpha <= 0;
        if (!finish) return;
        if (alpha >= 1) SetBlending(false);
        Enable(alpha >= 1);
    }

    private void Enable(bool enabled)
    {
        foreach (var renderer in renders) renderer.Enabled = enabled;
    }

    private void SetBlending(bool on)
    {
        if (materials.Count == 0) materials.AddRange(renders.SelectMany(static renderer => renderer.Materials).Where(static material => material)!);
        foreach (var material in materials)
        {
            material.SetFloat("_SrcBlend", on ? SourceAlpha : 1);
            material.SetFloat("_DstBlend", on ? OneMinusSourceAlpha : 0);
            material.SetFloat("_ZWrite", on ? 0 : 1);
            material.RenderQueue = on ? SeeThroughQueue : -1;
            if (!on) material.SetColor(mainColor, Color.White);
        }
    }
}
