using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Layout;

namespace KX.Utility;

/// <summary>A vertical scroll view that snaps to whole cells. With an <see cref="AnnularLayoutGroup"/> it scrolls along an arc.</summary>
[Exposed]
public sealed class AnnularScroll : ScrollView
{
    /// <summary>Released content snaps to the next cell if that is at most this far away, in interface units, otherwise back.</summary>
    private const int SnapDistance = 50;

    /// <summary>The number of cells in view.</summary>
    [Exposed] public int maxElementPerPage = 5;
    [Exposed] public int cellHeight = 100;

    /// <summary>The vertical position of the content when it is scrolled to the top.</summary>
    [Exposed] public int offset;

    /// <summary>The speed at which the content snaps to whole cells; higher values are faster.</summary>
    [Exposed] public int smoothness = 10;

    private AnnularLayoutGroup? annularLayout;
    private float layoutPreferredHeight;

    /// <summary>The number of cells by which the content can be scrolled.</summary>
    private int ScrollableCells
    {
        get
        {
            int cells = 0;
            for (int i = 0; i < Content!.ChildCount; i++)
                if (Content.GetChild(i).GameObject.ActiveSelf) cells++;
            return Math.Max(0, cells - maxElementPerPage);
        }
    }

    /// <summary>The anchored position to which the content moves.</summary>
    [Exposed, Stored] public Vector2 endPos { get; set; }

    /// <summary>Sets <see cref="endPos"/> so that the content snaps to whole cells.</summary>
    [Exposed]
    public void RecalEndPos()
    {
        int cell = cellHeight == 0 ? 0 : (int)(Content!.AnchoredPosition.Y - offset + SnapDistance) / cellHeight;
        endPos = new Vector2(Content!.AnchoredPosition.X, offset + (Math.Clamp(cell, 0, ScrollableCells) * cellHeight));
    }

    [Exposed] public void SetPositionDirectly(Vector2 position) => Content!.AnchoredPosition = endPos = position;

    [Exposed] public void SetPositionToEndPosDirectly() => Content!.AnchoredPosition = endPos;

    [Exposed]
    public override void OnEndDrag(PointerEvent pointer)
    {
        base.OnEndDrag(pointer);
        if (IsDragged) return;
        StopMovement();
        RecalEndPos();
    }

    /// <summary>Scrolls by one cell in the direction of the mouse wheel.</summary>
    [Exposed]
    public override void OnScroll(PointerEvent pointer) =>
        endPos = endPos with { Y = Math.Clamp(endPos.Y - (MathF.Sign(pointer.ScrollDelta.Y) * cellHeight), offset, offset + (ScrollableCells * cellHeight)) };

    protected override void OnEnable()
    {
        base.OnEnable();
        annularLayout = Content.OrNull()?.GetComponent<AnnularLayoutGroup>();
    }

    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        if (Content.OrNull() is not { } content) return;
        if (!IsDragged)
        {
            if (annularLayout && MathF.Abs(annularLayout!.PreferredHeight - layoutPreferredHeight) > 0.1f) RecalEndPos();
            layoutPreferredHeight = annularLayout.OrNull()?.PreferredHeight ?? 0;
            bool isThere = Vector2.DistanceSquared(content.AnchoredPosition, endPos) < 0.01f;
            content.AnchoredPosition = isThere ? endPos : Vector2.Lerp(content.AnchoredPosition, endPos, Math.Min(1, Time.UnscaledDeltaTime * smoothness));
        }

        annularLayout.OrNull()?.SetHorizontal();
    }
}

/// <summary>A vertical layout group that shifts its children sideways along a curve, depending on their height in the view.</summary>
[Exposed]
public sealed class AnnularLayoutGroup : VerticalLayoutGroup
{
    /// <summary>The sideways offset of a child by its position on the arc, both from 0 to 1.</summary>
    [Exposed] public AnimationCurve offsetCurve = new();

    /// <summary>The factor on <see cref="offsetCurve"/>: the maximum sideways offset, in interface units.</summary>
    [Exposed] public float horizOffset = 100;

    /// <summary>The vertical length of the arc in interface units. Children outside it get the offset of its beginning.</summary>
    [Exposed] public float height = 100;
    /// <summary>The height at which the arc begins, in interface units above the upper edge of the view.</summary>
    [Exposed] public float startPosY;

    public override void SetHorizontal()
    {
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            if (Transform.GetChild(i) is not RectTransform child) continue;
            float distance = startPosY - child.AnchoredPosition.Y - RectTransform.AnchoredPosition.Y;
            float fraction = distance >= 0 && distance <= height ? distance / height : 0;
            child.AnchoredPosition = child.AnchoredPosition with { X = horizOffset * offsetCurve.Evaluate(fraction) };
        }
    }
}
