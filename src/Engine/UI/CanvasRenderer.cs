using Engine.Graphics;
using Engine.Rendering;

namespace Engine.UI;

/// <summary>The renderer with which cameras draw a canvas.</summary>
internal sealed class CanvasRenderer : Renderer
{
    /// <summary>
    /// Bounds in metres around the pivot of a canvas in the world. They are never out of view, but small enough for an exact centre: these canvases
    /// are sorted by its distance.
    /// </summary>
    private static readonly Bounds worldBounds = new(new Vector3(-1e5f), new Vector3(1e5f));

    private CanvasMaterials? materials;

    protected internal override Mesh? DrawnMesh => materials?.Mesh;

    protected internal override Bounds LocalBounds => IsInWorld ? worldBounds : base.LocalBounds;

    /// <summary>Without the scale of a canvas in the world: its elements may be far from its pivot, as name plates are.</summary>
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
