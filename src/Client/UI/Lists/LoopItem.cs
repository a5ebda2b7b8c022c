using Engine.UI;

namespace KX.Utility;

/// <summary>A place of a list, and which entry it shows. Its object may still have to be made.</summary>
[Record]
internal sealed class LoopItem
{
    public RectTransform? Object { get; set; }

    /// <summary>Null before it has one.</summary>
    public int? RealIndex { get; set; }

    public bool IsInView { get; set; }

    /// <summary>Lays the object where its entry belongs, its pivot at the same point of the cell.</summary>
    public void Put(CellGrid grid)
    {
        Object!.AnchorMin = Object.AnchorMax = grid.Origin;
        Object.AnchoredPosition = grid.PlaceOf(RealIndex!.Value) + ((Object.Pivot - new Vector2(0.5f)) * grid.Cell);
    }

    /// <summary>By its scale: what is scaled to nothing costs nothing, and comes back at once.</summary>
    public void Show(bool isShown)
    {
        var scale = isShown ? Vector3.One : Vector3.Zero;
        if (Object!.LocalScale != scale) Object.LocalScale = scale;
    }
}
