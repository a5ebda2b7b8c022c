using Engine.Graphics;
using Engine.UI;
using Engine.UI.Fonts;

namespace KX.Utility;

// What scripts of earlier versions still use. The outline is part of the text's own mesh, and needs no labels beside it.
public partial class CSOutlineLabel
{
    [Exposed] public static bool isReleaseOther { get; set; } = true;

    /// <summary>Each label finds its own places for what lies behind its text.</summary>
    [Exposed] public static Vector2[] excursion => new Vector2[5];

    [Exposed] public bool mIsoutLineGO { get; set; }

    [Exposed] public bool IsoutLineGO { get => mIsoutLineGO; set => mIsoutLineGO = value; }

    [Exposed] public RectTransform? mRectTransform => rectTransform;

    [Exposed]
    public void SetOutlineCustomMaterial(Material? material)
    {
    }

    [Exposed]
    public void SetData(
        CharacterInfo[]? characters, float[]? widths, Font? font, Color color, Vector2 delta, string? text, string? realText, int anchor, Material? material)
    {
    }
}
