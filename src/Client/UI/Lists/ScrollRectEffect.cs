using Engine.UI;
using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>
/// Fades, scales and moves the items of a scroll view by their distance from its centre. Attached to the content of the view. Affects the
/// child "Content" of each item, which needs a canvas group.
/// </summary>
[Exposed]
public sealed class ScrollRectEffect : Behaviour
{
    private readonly List<CanvasGroup> contents = [];
    private ScrollView? scroll;

    [Exposed] public float leftAalpha;
    [Exposed] public float rightAlpha = 0.5f;
    [Exposed] public float middleAlpha = 1;

    [Exposed] public Vector2 leftPos = new(0, 150);
    [Exposed] public Vector2 rightPos = new(0, -120);
    [Exposed] public Vector2 middlePos;

    [Exposed] public Vector3 leftScale = new(0.8f, 0.8f, 0);
    [Exposed] public Vector3 rightScale = new(0.8f, 0.8f, 0);
    [Exposed] public Vector3 middleScale = Vector3.One;

    /// <summary>Whether items that are at least half the view's width from its centre are hidden.</summary>
    [Exposed] public bool hideOther;

    /// <summary>Collects the items again, after children were added or removed.</summary>
    [Exposed]
    public void CacheContents()
    {
        contents.Clear();
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).Find("Content").OrNull()?.GetComponent<CanvasGroup>() is { } item) contents.Add(item);
    }

    protected override void OnAdded() => scroll = this.FindScrollView();

    protected override void OnEnable()
    {
        if (scroll) scroll!.Moved += Show;
    }

    protected override void OnDisable()
    {
        if (scroll) scroll!.Moved -= Show;
    }

    private void Show()
    {
        if (contents.Count == 0) CacheContents();
        var view = scroll!.RectTransform;
        var axes = new Vector2(scroll.Horizontal ? 1 : 0, scroll.Vertical ? 1 : 0);
        foreach (var item in contents)
        {
            if (!item) continue;
            var position = view.InverseTransformPoint(item.Transform.Parent!.Position);
            var offset = (new Vector2(position.X, position.Y) - view.Rect.Center) * axes;
            Show(item, isLeft: offset.X < 0, 1 - Math.Clamp(offset.Length() / (view.Rect.Width / 2), 0, 1));
        }
    }

    private void Show(CanvasGroup item, bool isLeft, float weight)
    {
        var (alpha, scale, position) = isLeft ? (leftAalpha, leftScale, leftPos) : (rightAlpha, rightScale, rightPos);
        item.Alpha = Mathx.Lerp(alpha, middleAlpha, weight);
        item.Transform.LocalScale = Vector3.Lerp(scale, middleScale, weight);
        item.Transform.LocalPosition = new Vector3(Vector2.Lerp(position, middlePos, weight), 0);
        if (hideOther && item.GameObject.ActiveSelf != weight > 0) item.GameObject.SetActive(weight > 0);
    }
}
