using Engine.Graphics;
using Engine.Rendering;

namespace Engine.UI;

/// <summary>The renderer with which cameras draw a canvas.</summary>
internal sealed class CanvasRenderer : Renderer
{
    /// <summary>Bounds that are never out of view, but small enough for an exact centre: canvases in the world are sorted by its distance.</summary>
    private static readonly Bounds worldBounds = new(new Vector3(-1e5f), new Vector3(1e5f));

    private CanvasMaterials? materials;

    protected internal override Mesh? DrawnMesh => materials?.Mesh;

    protected internal override Bounds LocalBounds => materials is { TestsDepth: true } ? worldBounds : base.LocalBounds;

    public void Show(CanvasMaterials shown, bool materialsChanged)
    {
        if (materials == shown && !materialsChanged) return;
        materials = shown;
        SharedMaterials = shown.Materials;
        ShadowCasting = ShadowCasting.Off;
    }
}
