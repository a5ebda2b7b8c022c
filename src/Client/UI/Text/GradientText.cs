using Engine.UI;

namespace KX.Utility;

/// <summary>A colour gradient for texts, from left to right or from bottom to top. If both are enabled, only the vertical one is visible.</summary>
[Exposed]
public class GradientText : MeshEffect
{
    [Exposed] public Color32 leftColor = new(0, 0, 0);
    [Exposed] public Color32 rightColor = new(0, 0, 0);
    [Exposed] public Color32 topColor = new(0, 0, 0);
    [Exposed] public Color32 bottomColor = new(0, 0, 0);
    [Exposed] public bool UseVertical;
    [Exposed] public bool UseHorizontal;

    [Exposed] public void SetLeftColor(Color color) => Set(ref leftColor, color);

    [Exposed] public void SetRightColor(Color color) => Set(ref rightColor, color);

    [Exposed] public void SetTopColor(Color color) => Set(ref topColor, color);

    [Exposed] public void SetBottomColor(Color color) => Set(ref bottomColor, color);

    [Exposed]
    public override void ModifyMesh(UIMesh mesh)
    {
        if (UseHorizontal) Paint(mesh.Vertices, Vector3.UnitX, leftColor, rightColor);
        if (UseVertical) Paint(mesh.Vertices, Vector3.UnitY, bottomColor, topColor);
    }

    private void Set(ref Color32 field, Color color)
    {
        field = (Color32)color;
        MarkDirty();
    }

    /// <summary>Colours the letters with a gradient along an axis. Its range covers all letters and the pivot of the text.</summary>
    private void Paint(Span<UIVertex> vertices, Vector3 along, Color from, Color to)
    {
        var (min, max) = (0f, 0f);
        foreach (ref readonly var vertex in vertices)
        {
            float at = Vector3.Dot(vertex.Position, along);
            (min, max) = (MathF.Min(min, at), MathF.Max(max, at));
        }

        if (min == max) return;
        float alpha = GetComponent<Graphic>().OrNull()?.Color.A ?? 1;
        foreach (ref var vertex in vertices)
            vertex.Color = (Color32)Color.Lerp(from, to, (Vector3.Dot(vertex.Position, along) - min) / (max - min)).WithAlpha(alpha);
    }
}
