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
    private static readonly PropertyId sourceBlend = "_SrcBlend";
    private static readonly PropertyId targetBlend = "_DstBlend";
    private static readonly PropertyId depthWrite = "_ZWrite";

    /// <summary>Fade instead of switching off.</summary>
    public bool blendMode = true;

    /// <summary>Seconds of a fade.</summary>
    public float duration = 0.3f;

    private readonly List<Renderer> renders = [];
    private readonly List<Look> looks = [];
    private float speed;
    private float alpha = 1;
    private bool finish = true;

    /// <summary>A material while it fades, and how it was before.</summary>
    private readonly record struct Look(Material Material, Color Color, float Source, float Target, float Depth, int Queue);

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
        if (looks.Count == 0) Remember();
        foreach (var look in looks) Blend(look.Material, SourceAlpha, OneMinusSourceAlpha, 0, SeeThroughQueue);
        speed = (hide ? -1 : 1) / MathF.Max(duration, 0.001f);
        Show(alpha);
    }

    protected override void OnAdded() => GetComponentsInChildren(renders);

    protected override void OnFrame()
    {
        if (!blendMode || finish) return;
        alpha = Math.Clamp(alpha + (speed * Time.DeltaTime), 0, 1);
        Show(alpha);
        finish = speed > 0 ? alpha >= 1 : alpha <= 0;
        if (!finish) return;
        if (alpha <= 0) Enable(false);
        else Restore();
    }

    private void Enable(bool enabled)
    {
        foreach (var renderer in renders)
            if (renderer) renderer.Enabled = enabled;
    }

    private void Show(float share)
    {
        foreach (var look in looks) look.Material.SetColor(mainColor, look.Color.WithAlpha(look.Color.A * share));
    }

    private void Remember()
    {
        foreach (var renderer in renders)
        {
            if (!renderer) continue;
            foreach (var material in renderer.Materials)
            {
                if (!material) continue;
                var color = material!.HasProperty(mainColor) ? material.GetColor(mainColor) : Color.White;
                looks.Add(new Look(material, color, material.GetFloat(sourceBlend), material.GetFloat(targetBlend), material.GetFloat(depthWrite), material.RenderQueue));
            }
        }
    }

    private void Restore()
    {
        foreach (var look in looks)
        {
            look.Material.SetColor(mainColor, look.Color);
            Blend(look.Material, look.Source, look.Target, look.Depth, look.Queue == look.Material.Shader.RenderQueue ? -1 : look.Queue);
        }

        looks.Clear();
    }

    private static void Blend(Material material, float source, float target, float depth, int queue)
    {
        material.SetFloat(sourceBlend, source);
        material.SetFloat(targetBlend, target);
        material.SetFloat(depthWrite, depth);
        material.RenderQueue = queue;
    }
}
