using Engine.Graphics;
using Engine.Rendering;

namespace Engine.UI;

/// <summary>The renderer with which cameras draw a canvas.</summary>
internal sealed class CanvasRenderer : Renderer
{
    private CanvasMaterials? look;

    protected internal override Mesh? DrawnMesh => look?.Mesh;

    public void Show(CanvasMaterials shown, bool materialsChanged)
    {
        if (look == shown && !materialsChanged) return;
        look = shown;
        SharedMaterials = shown.Materials;
        ShadowCasting = ShadowCasting.Off;
    }
}
