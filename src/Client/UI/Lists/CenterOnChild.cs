using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>Brings the nearest child of a scroll view's content to its middle when the view is let go. Stands beside the view.</summary>
[Exposed]
public sealed class CenterOnChild : Behaviour, IBeginDragHandler, IEndDragHandler, IScrollHandler
{
    private const float Near = 0.01f;

    private ScrollView scroll = null!;
    private RectTransform content = null!;
    private bool delayCentering;
    private bool centering;
    private Vector2? lastFramePos;

    /// <summary>What a child is brought to, and when.</summary>
    [Exposed]
    public enum CenterMode
    {
        /// <summary>The middle of the view, at once.</summary>
        centerOnChild = 0,

        /// <summary>The place of the view's first item.</summary>
        centerOnItem = 1,

        /// <summary>The middle, once the content has nearly run out.</summary>
        centerOnChildDelay = 2,
    }

    /// <summary>Hears which child it will be.</summary>
    [Exposed] public Action<GameObject>? onCenterCallBack { get; set; }

    /// <summary>Hears which child has come there.</summary>
    [Exposed] public Action<GameObject>? onCenterFinshed { get; set; }

    [Exposed] public CenterMode centerMode { get; set; }

    /// <summary>How quickly it comes.</summary>
    [Exposed] public float speed = 10;

    /// <summary>Content that runs slower than this, in units a second, has nearly run out.</summary>
    [Exposed] public float stopSpeed = 150;

    [Exposed] public GameObject? centeredObject { get; private set; }

    // ---- To a child ------------------------------------------------------------------------------------------

    /// <summary>Brings the child that is nearest.</summary>
    /// <param name="quick">At once, without a way.</param>
    [Exposed]
    public void reCenter(bool quick)
    {
        var point = FindPoint();
        Transform? nearest = null;
        float least = float.MaxValue;
        for (int i = 0; i < content.ChildCount; i++)
        {
            var child = content.GetChild(i);
            var way = child.Position - point;
            float distance = (way.X * way.X) + (way.Y * way.Y);
            if (child.GameObject.ActiveInHierarchy && distance < least) (nearest, least) = (child, distance);
        }

        CenterOn(nearest, quick);
    }

    [Exposed]
    public void CenterOn(Transform? target, bool quick)
    {
        if (!target) return;
        centeredObject = target!.GameObject;
        centering = !quick;
        if (quick)
        {
            scroll.StopMovement();
            content.AnchoredPosition = PlaceFor(target);
            scroll.TellMoved();
        }

        onCenterCallBack?.Invoke(target.GameObject);
        if (quick && centeredObject == target.GameObject) onCenterFinshed?.Invoke(target.GameObject);
    }

    // ---- By hand ---------------------------------------------------------------------------------------------

    [Exposed] public void OnBeginDrag(PointerEvent pointer) => delayCentering = centering = false;

    [Exposed]
    public void OnEndDrag(PointerEvent pointer)
    {
        if (centerMode == CenterMode.centerOnChildDelay)
        {
            (delayCentering, lastFramePos) = (true, null);
            return;
        }

        scroll.StopMovement();
        reCenter(quick: false);
    }

    /// <summary>The wheel lets go whenever it stands still.</summary>
    [Exposed] public void OnScroll(PointerEvent pointer) => (centering, delayCentering, lastFramePos) = (false, true, null);

    protected override void OnAdded()
    {
        scroll = GetComponentInParent<ScrollView>(includeInactive: true)!;
        content = scroll.Content!;
    }

    protected override void OnFrame()
    {
        if (centering) Approach();
        else if (delayCentering) AwaitRest();
    }

    private void Approach()
    {
        centering = centeredObject;
        if (!centering) return;
        // A strip without an end shifts its items meanwhile.
        var targetPos = PlaceFor(centeredObject!.Transform);
        content.AnchoredPosition = Vector2.Lerp(content.AnchoredPosition, targetPos, Math.Min(1, speed * Time.UnscaledDeltaTime));
        if (Vector2.Distance(content.AnchoredPosition, targetPos) >= Near) return;
        content.AnchoredPosition = targetPos;
        centering = false;
        onCenterFinshed?.Invoke(centeredObject);
    }

    private void AwaitRest()
    {
        if (lastFramePos is { } last && Vector2.Distance(content.AnchoredPosition, last) <= stopSpeed * Time.UnscaledDeltaTime)
        {
            scroll.StopMovement();
            delayCentering = false;
            reCenter(quick: false);
        }

        lastFramePos = content.AnchoredPosition;
    }

    /// <summary>Where the content is when a child has come there.</summary>
    private Vector2 PlaceFor(Transform child)
    {
        var space = content.Parent!;
        var way = space.InverseTransformPoint(FindPoint()) - space.InverseTransformPoint(child.Position);
        return content.AnchoredPosition + new Vector2(scroll.Horizontal ? way.X : 0, scroll.Vertical ? way.Y : 0);
    }

    /// <summary>Where a child is brought to, in the world.</summary>
    private Vector3 FindPoint()
    {
        var view = scroll.RectTransform;
        if (centerMode != CenterMode.centerOnItem) return view.TransformPoint(new Vector3(view.Rect.Center, 0));
        var first = content.ChildCount > 0 ? ((RectTransform)content.GetChild(0)).Rect.Size / 2 : default;
        return view.TransformPoint(new Vector3(view.Rect.X + first.X, view.Rect.YMax - first.Y, 0));
    }
}
