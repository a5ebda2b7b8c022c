using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Fades opaque objects. Their materials use alpha blending meanwhile.</summary>
internal sealed class MaterialFade(
    IReadOnlyList<Renderer> renderers, BlendFactor source = BlendFactor.SourceAlpha, BlendFactor target = BlendFactor.OneMinusSourceAlpha, int queue = MaterialFade.Queue)
{
    public const int Queue = 3000;

    private static readonly PropertyId mainColor = "_MainColor";
    private static readonly PropertyId sourceBlend = "_SrcBlend";
    private static readonly PropertyId targetBlend = "_DstBlend";
    private static readonly PropertyId depthWrite = "_ZWrite";

    private readonly List<Look> looks = [];

    /// <summary>A fading material, and its original settings.</summary>
    private readonly record struct Look(Material Material, Color Color, float Source, float Target, float Depth, int Queue);

    /// <summary>Sets the opacity, from 0 to 1. 1 restores the original settings of the materials.</summary>
    public void Show(float share)
    {
        if (share >= 1)
        {
            Restore();
            return;
        }

        if (looks.Count == 0) Begin();
        foreach (var look in looks)
            if (look.Material) look.Material.SetColor(mainColor, look.Color.WithAlpha(look.Color.A * share));
    }

    private void Begin()
    {
        foreach (var renderer in renderers)
        {
            if (!renderer) continue;
            foreach (var material in renderer.Materials)
            {
                if (!material) continue;
                var color = material!.HasProperty(mainColor) ? material.GetColor(mainColor) : Color.White;
                looks.Add(new Look(material, color, material.GetFloat(sourceBlend), material.GetFloat(targetBlend), material.GetFloat(depthWrite), material.RenderQueue));
                Blend(material, (float)source, (float)target, 0, queue);
            }
        }
    }

    private void Restore()
    {
        foreach (var look in looks)
        {
            if (!look.Material) continue;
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
