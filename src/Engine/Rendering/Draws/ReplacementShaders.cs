using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Replaces the materials' shaders by the replacement shader of a camera. Items without a matching pass in it aren't drawn.</summary>
internal sealed class ReplacementShaders
{
    private DrawItem[] items = [];

    public ReadOnlySpan<DrawItem> Replace(ReadOnlySpan<DrawItem> originals, Shader replacement)
    {
        if (items.Length < originals.Length) items = new DrawItem[originals.Length];
        for (int i = 0; i < originals.Length; i++)
        {
            items[i] = originals[i];
            items[i].Material = originals[i].Material.OrNull()?.StandIn(replacement);
        }

        return items.AsSpan(0, originals.Length);
    }
}
