namespace Engine.UI;

/// <summary>A rectangle with rounded corners, an outline and a soft shadow, sharp at every size.</summary>
[Exposed]
public class Box : Graphic
{
    /// <summary>The corner radius, limited to half of the shorter side.</summary>
    [Exposed, Stored] public float Radius { get; set => Change(ref field, value); }

    /// <summary>The width of the outline, which is inside the edge; 0 for none.</summary>
    [Exposed, Stored] public float LineWidth { get; set => Change(ref field, value); }

    [Exposed, Stored] public Color LineColor { get; set => Change(ref field, value); } = Color.White;

    /// <summary>A factor on <see cref="Graphic.Color"/> at the lower edge, for a vertical gradient that begins with the unchanged colour.</summary>
    [Exposed, Stored] public Color LowerColor { get; set => Change(ref field, value); } = Color.White;

    /// <summary>The blur radius: how far the shadow's soft edge extends outwards and inwards; 0 for no shadow.</summary>
    [Exposed, Stored] public float ShadowSize { get; set => Change(ref field, value); }

    [Exposed, Stored] public Vector2 ShadowOffset { get; set => Change(ref field, value); }

    [Exposed, Stored] public Color ShadowColor { get; set => Change(ref field, value); } = Color.Black;

    internal override DrawKind DrawKind => DrawKind.Box;

    protected override void BuildMesh(UIMesh mesh)
    {
        var rect = RectTransform.Rect;
        if (rect.Width <= 0 || rect.Height <= 0) return;
        if (ShadowSize > 0) BoxMesh.AddShadow(mesh, rect, Radius, ShadowSize, ShadowOffset, (Color32)(ShadowColor * new Color(1, 1, 1, Color.A)));
        if (Color.A > 0) BoxMesh.AddFill(mesh, rect, Radius, (Color32)Color, (Color32)(Color * LowerColor));
        if (LineWidth > 0) BoxMesh.AddLine(mesh, rect, Radius, LineWidth, (Color32)LineColor);
    }
}
