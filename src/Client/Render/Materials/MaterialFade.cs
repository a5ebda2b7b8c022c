using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Fades opaque renderers. Below full opacity, their own copies of the materials use blending and another render queue.</summary>
/// <param name="source">The factor on the material's colour while it is blended.</param>
/// <param name="target">The factor on the colour behind it.</param>
/// <param name="queue">The render queue while it is blended.</param>
internal sealed class MaterialFade(
    IReadOnlyList<Renderer> renderers, BlendFactor source = BlendFactor.SourceAlpha, BlendFactor target = BlendFactor.OneMinusSourceAlpha, int queue = MaterialFade.Queue)
{
    public const int Queue = 3000;

    private static readonly PropertyId mainColor = "_MainColor";
    private static readonly PropertyId sourceBlend = "_SrcBlend";
    private static readonly PropertyId targetBlend = "_DstBlend";
    private static readonly PropertyId depthWrite = "_ZWrite";

    private readonly List<Original> originals = [];

    /// <summary>A fading material, and the settings to restore: colour, blend factors, depth writing and render queue.</summary>
    private readonly record struct Original(Material Material, Color Color, float Source, float Target, float Depth, int Queue);

    /// <summary>Sets the opacity, from 0 to 1. 1 restores the original settings of the materials.</summary>
    public void SetOpacity(float opacity)
    {
        if (opacity >= 1)
        {
            Restore();
            return;
        }

        if (originals.Count == 0) Begin();
        foreach (var original in originals)
            if (original.Material) original.Material.SetColor(mainColor, original.Color.WithAlpha(original.Color.A * opacity));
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
                originals.Add(new Original(material, color, material.GetFloat(sourceBlend), material.GetFloat(targetBlend), material.GetFloat(depthWrite), material.RenderQueue));
                Blend(material, (float)source, (float)target, 0, queue);
            }
        }
    }

    private void Restore()
    {
        foreach (var original in originals)
        {
            if (!original.Material) continue;
            original.Material.SetColor(mainColor, original.Color);
            Blend(original.Material, original.Source, original.Target, original.Depth, original.Queue == original.Material.Shader.RenderQueue ? -1 : original.Queue);
        }

        originals.Clear();
    }

    private static void Blend(Material material, float source, float target, float depth, int queue)
    {
        material.SetFloat(sourceBlend, source);
        material.SetFloat(targetBlend, target);
        material.SetFloat(depthWrite, depth);
        material.RenderQueue = queue;
    }
}
