using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Replaces the materials' shaders by the replacement shader of a camera.</summary>
internal sealed class ReplacementShaders
{
    private DrawItem[] items = [];

    public ReadOnlySpan<DrawItem> Replace(ReadOnlySpan<DrawItem> worn, Shader replacement)
    {
        if (items.Length < worn.Length) items = new DrawItem[worn.Length];
        for (int i = 0; i < worn.Length; i++)
        {
            items[i] = worn[i];
            items[i].Material = worn[i].Material.OrNull()?.StandIn(replacement);
        }

        return items.AsSpan(0, worn.Length);
    }
}
