using Engine.UI;
using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>
/// Fades, scales and moves the items of a scroll view by their distance from its centre. Affects the child "Content" of each item.
/// </summary>
[Exposed]
public sealed class ScrollRectEffect : Behaviour
{
    private readonly List<CanvasGroup> contents = [];
    private ScrollView scroll = null!;

    [Exposed] public float leftAalpha;
    [Exposed] public float rightAlpha = 0.5f;
    [Exposed] public float middleAlpha = 1;

    [Exposed] public Vector2 leftPos = new(0, 150);
    [Exposed] public Vector2 rightPos = new(0, -120);
    [Exposed] public Vector2 middlePos;

    [Exposed] public Vector3 leftScale = new(0.8f, 0.8f, 0);
    [Exposed] public Vector3 rightScale = new(0.8f, 0.8f, 0);
    [Exposed] public Vector3 middleScale = Vector3.One;

    /// <summary>Whether items at the maximum distance are deactivated.</summary>
    [Exposed] public bool hideOther;

    /// <summary>Finds the items again.</summary>
    [Exposed]
    public void CacheContents()
    {
        contents.Clear();
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).Find("Content").OrNull()?.GetComponent<CanvasGroup>() is { } item) contents.Add(item);
    }

    protected override void OnAdded() => scroll = GetComponentInParent<ScrollView>(includeInactive: true)!;

    protected override void OnEnable() => scroll.Moved += Show;

    protected override void OnDisable() => scroll.Moved -= Show;

    private void Show()
    {
        if (contents.Count == 0) CacheContents();
        var view = scroll.RectTransform;
        var axes = new Vector2(scroll.Horizontal ? 1 : 0, scroll.Vertical ? 1 : 0);
        foreach (var item in contents)
        {
            if (!item) continue;
            var place = view.InverseTransformPoint(item.Transform.Parent!.Position);
            var way = (new Vector2(place.X, place.Y) - view.Rect.Center) * axes;
            Show(item, isLeft: way.X < 0, 1 - Math.Clamp(way.Length() / (view.Rect.Width / 2), 0, 1));
        }
    }

    private void Show(CanvasGroup item, bool isLeft, float share)
    {
        var (alpha, scale, place) = isLeft ? (leftAalpha, leftScale, leftPos) : (rightAlpha, rightScale, rightPos);
        item.Alpha = Mathx.Lerp(alpha, middleAlpha, share);
        item.Transform.LocalScale = Vector3.Lerp(scale, middleScale, share);
        item.Transform.LocalPosition = new Vector3(Vector2.Lerp(place, middlePos, share), 0);
        if (hideOther && item.GameObject.ActiveSelf != share > 0) item.GameObject.SetActive(share > 0);
    }
}
