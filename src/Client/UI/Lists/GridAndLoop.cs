using Engine.UI;

namespace KX.Utility;

/// <summary>A virtualized grid whose cells are the children that its content already has: a dozen of them can show a thousand entries.</summary>
[Exposed]
public sealed class GridAndLoop : LoopingGrid
{
    [Exposed]
    public override void InitChildItems()
    {
        ClearChild();
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i) is RectTransform child) Items.Add(new LoopItem { Object = child });
        RePosition();
    }

    /// <summary>Refills all cells, without scrolling.</summary>
    /// <param name="realIndex">Not used.</param>
    [Exposed] public void WrapChildPosWithRealIndex(int realIndex) => RefreshChildData();

    protected override void OnAdded()
    {
        base.OnAdded();
        InitChildItems();
    }

    /// <summary>Updates the cells, since the content may have been scrolled while the grid was disabled.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        OnMoved();
    }
}
