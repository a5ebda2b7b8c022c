using Engine.UI;

namespace KX.Utility;

/// <summary>A cell of a virtualized list, with the index of the entry that it shows. Its object may not exist yet.</summary>
[Record]
internal sealed class LoopItem
{
    public RectTransform? Object { get; set; }

    /// <summary>
    /// The index of the cell's entry in a <see cref="LoopingGrid"/>, which may be outside the list; null when the cell has to be filled.
    /// </summary>
    public int? RealIndex { get; set; }

    public bool IsInView { get; set; }

    /// <summary>Moves the cell's object to the grid cell of its entry. Assumes that the object has the size of a grid cell.</summary>
    public void Put(CellGrid grid)
    {
        Object!.AnchorMin = Object.AnchorMax = grid.Origin;
        Object.AnchoredPosition = grid.PositionOf(RealIndex!.Value) + ((Object.Pivot - new Vector2(0.5f)) * grid.Cell);
    }

    /// <summary>Shows or hides the cell's object by its scale, so that the object's components stay enabled.</summary>
    public void Show(bool isShown)
    {
        var scale = isShown ? Vector3.One : Vector3.Zero;
        if (Object!.LocalScale != scale) Object.LocalScale = scale;
    }
}
