using Engine.Graphics;
using Engine.Rendering;

namespace Engine.UI;

/// <summary>The renderer with which cameras draw a canvas.</summary>
internal sealed class CanvasRenderer : Renderer
{
    /// <summary>
    /// The bounds of a canvas in the world, in metres around its pivot. Large enough that the canvas is never culled, but small enough for an exact
    /// centre: these canvases are sorted by its distance.
    /// </summary>
    private static readonly Bounds worldBounds = new(new Vector3(-1e5f), new Vector3(1e5f));

    private CanvasMaterials? materials;

    protected internal override Mesh? DrawnMesh => materials?.Mesh;

    protected internal override Bounds LocalBounds => IsInWorld ? worldBounds : base.LocalBounds;

    /// <summary>Omits the scale of a canvas in the world, which might make the bounds too small: name plates can be far from its pivot.</summary>
    protected internal override Matrix4x4 BoundsMatrix => IsInWorld ? Matrix4x4.CreateTranslation(Transform.Position) : base.BoundsMatrix;

    private bool IsInWorld => materials is { TestsDepth: true };

    public void Show(CanvasMaterials shown, bool materialsChanged)
    {
        if (materials == shown && !materialsChanged) return;
        materials = shown;
        SharedMaterials = shown.Materials;
        ShadowCasting = ShadowCasting.Off;
    }
}
