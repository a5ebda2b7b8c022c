using Engine.UI;

namespace KX.Utility;

/// <summary>A grid whose cells are the children that its content has: a dozen of them show a thousand entries.</summary>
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

    /// <summary>Fills all cells anew. Where the list has leapt to, they are there already.</summary>
    [Exposed] public void WrapChildPosWithRealIndex(int realIndex) => RefreshChildData();

    protected override void OnAdded()
    {
        base.OnAdded();
        InitChildItems();
    }

    /// <summary>Somebody may have moved it meanwhile.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        OnMoved();
    }
}
