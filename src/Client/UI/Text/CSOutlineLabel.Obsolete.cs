using Engine.Graphics;
using Engine.UI;
using Engine.UI.Fonts;

namespace KX.Utility;

// Members for scripts of earlier versions. The outline is part of the text's own mesh now, and needs no additional labels.
public partial class CSOutlineLabel
{
    [Exposed] public static bool isReleaseOther { get; set; } = true;

    /// <summary>Always five offsets of 0. Each label has its own <see cref="OutlineDelta"/> now.</summary>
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
