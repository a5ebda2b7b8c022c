using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using Engine.UI.Layout;

namespace KX.Utility;

/// <summary>A column that comes to rest with whole cells in view. On an <see cref="AnnularLayoutGroup"/> it runs along an arc.</summary>
[Exposed]
public sealed class AnnularScroll : ScrollView
{
    /// <summary>Content that is further than this beyond a cell's place goes on to the next.</summary>
    private const int Overhang = 50;

    /// <summary>Cells in view.</summary>
    [Exposed] public int maxElementPerPage = 5;
    [Exposed] public int cellHeight = 100;

    /// <summary>Where the content lies when its first cell is the first in view.</summary>
    [Exposed] public int offset;

    /// <summary>How quickly it comes to rest.</summary>
    [Exposed] public int smoothness = 10;

    private AnnularLayoutGroup? annularLayout;
    private float layoutPreferredHeight;

    /// <summary>How many cells the content can go on by.</summary>
    private int PartCount
    {
        get
        {
            int cells = 0;
            for (int i = 0; i < Content!.ChildCount; i++)
                if (Content.GetChild(i).GameObject.ActiveSelf) cells++;
            return Math.Max(0, cells - maxElementPerPage);
        }
    }

    /// <summary>Where the content goes.</summary>
    [Exposed, Stored] public Vector2 endPos { get; set; }

    /// <summary>Finds the place for whole cells that is nearest.</summary>
    [Exposed]
    public void RecalEndPos()
    {
        int cell = cellHeight == 0 ? 0 : (int)(Content!.AnchoredPosition.Y - offset + Overhang) / cellHeight;
        endPos = new Vector2(Content!.AnchoredPosition.X, offset + (Math.Clamp(cell, 0, PartCount) * cellHeight));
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

    /// <summary>A notch of the wheel is a cell.</summary>
    [Exposed]
    public override void OnScroll(PointerEvent pointer) =>
        endPos = endPos with { Y = Math.Clamp(endPos.Y - (MathF.Sign(pointer.ScrollDelta.Y) * cellHeight), offset, offset + (PartCount * cellHeight)) };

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

/// <summary>A column whose children lie the more aside the further down they are, as a curve says.</summary>
[Exposed]
public sealed class AnnularLayoutGroup : VerticalLayoutGroup
{
    /// <summary>From the beginning of the arc to its end.</summary>
    [Exposed] public AnimationCurve offsetCurve = new();

    /// <summary>How far aside a child lies for which the curve says 1.</summary>
    [Exposed] public float horizOffset = 100;

    /// <summary>The length of the arc, and where it begins: 0 is the upper edge of the view.</summary>
    [Exposed] public float height = 100;
    [Exposed] public float startPosY;

    public override void SetHorizontal()
    {
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            if (Transform.GetChild(i) is not RectTransform child) continue;
            float way = startPosY - child.AnchoredPosition.Y - RectTransform.AnchoredPosition.Y;
            float share = way >= 0 && way <= height ? way / height : 0;
            child.AnchoredPosition = child.AnchoredPosition with { X = horizOffset * offsetCurve.Evaluate(share) };
        }
    }
}
