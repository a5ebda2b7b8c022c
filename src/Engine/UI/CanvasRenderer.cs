using Engine.Graphics;
using Engine.Rendering;

namespace Engine.UI;

/// <summary>The renderer with which cameras draw a canvas.</summary>
internal sealed class CanvasRenderer : Renderer
{
    private CanvasMaterials? materials;

    protected internal override Mesh? DrawnMesh => materials?.Mesh;

    public void Show(CanvasMaterials shown, bool materialsChanged)
    {
        if (materials == shown && !materialsChanged) return;
        materials = shown;
        SharedMaterials = shown.Materials;
        ShadowCasting = ShadowCasting.Off;
    }
}
