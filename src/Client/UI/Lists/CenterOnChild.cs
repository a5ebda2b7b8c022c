using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>Snaps a scroll view to the nearest child of its content when a drag ends. Attached to the object of the scroll view.</summary>
[Exposed]
public sealed class CenterOnChild : Behaviour, IBeginDragHandler, IEndDragHandler, IScrollHandler
{
    private const float Tolerance = 0.01f;

    private bool delayCentering;
    private bool centering;
    private Vector2? lastFramePos;
    private ScrollView? scroll;

    /// <summary>
    /// Whether the nearest child snaps to the centre or the upper left corner of the view, and whether at once or when scrolling has almost stopped.
    /// </summary>
    [Exposed]
    public enum CenterMode
    {
        /// <summary>Centres the nearest child in the view, as soon as the drag ends.</summary>
        centerOnChild = 0,

        /// <summary>Moves the nearest child to the upper left corner of the view, as soon as the drag ends.</summary>
        centerOnItem = 1,

        /// <summary>Centres the nearest child in the view, once the content has almost stopped scrolling.</summary>
        centerOnChildDelay = 2,
    }

    /// <summary>Raised with the child to which the content snaps.</summary>
    [Exposed] public Action<GameObject>? onCenterCallBack { get; set; }

    /// <summary>Raised with the child to which the content has snapped, when the movement is complete.</summary>
    [Exposed] public Action<GameObject>? onCenterFinshed { get; set; }

    [Exposed] public CenterMode centerMode { get; set; }

    /// <summary>The speed at which the content snaps to a child; higher values are faster.</summary>
    [Exposed] public float speed = 10;

    /// <summary>The content speed, in interface units per second, below which the list snaps to a child.</summary>
    [Exposed] public float stopSpeed = 150;

    [Exposed] public GameObject? centeredObject { get; private set; }

    private RectTransform Content => scroll!.Content!;

    // ---- Snapping --------------------------------------------------------------------------------------------

    /// <summary>Snaps to the nearest child.</summary>
    /// <param name="quick">Whether the content jumps there, without an animation.</param>
    [Exposed]
    public void reCenter(bool quick)
    {
        if (!HasScrollView()) return;
        var point = FindTargetPoint();
        Transform? nearest = null;
        float minDistance = float.MaxValue;
        for (int i = 0; i < Content.ChildCount; i++)
        {
            var child = Content.GetChild(i);
            var offset = child.Position - point;
            float distance = (offset.X * offset.X) + (offset.Y * offset.Y);
            if (child.GameObject.ActiveInHierarchy && distance < minDistance) (nearest, minDistance) = (child, distance);
        }

        CenterOn(nearest, quick);
    }

    [Exposed]
    public void CenterOn(Transform? target, bool quick)
    {
        if (!target || !HasScrollView()) return;
        centeredObject = target!.GameObject;
        centering = !quick;
        delayCentering = false;
        scroll!.StopMovement();
        if (quick)
        {
            Content.AnchoredPosition = FindContentPosition(target);
            scroll!.TellMoved();
        }

        onCenterCallBack?.Invoke(target.GameObject);
        if (quick && centeredObject == target.GameObject) onCenterFinshed?.Invoke(target.GameObject);
    }

    // ---- Pointer events --------------------------------------------------------------------------------------

    [Exposed] public void OnBeginDrag(PointerEvent pointer) => delayCentering = centering = false;

    [Exposed]
    public void OnEndDrag(PointerEvent pointer)
    {
        if (centerMode == CenterMode.centerOnChildDelay)
        {
            (delayCentering, lastFramePos) = (true, null);
            return;
        }

        reCenter(quick: false);
    }

    /// <summary>Snaps to the nearest child as soon as the content, moved by the wheel, has almost stopped.</summary>
    [Exposed] public void OnScroll(PointerEvent pointer) => (centering, delayCentering, lastFramePos) = (false, true, null);

    protected override void OnFrame()
    {
        if (!(centering || delayCentering) || !HasScrollView()) return;
        if (centering) Approach();
        else WaitForStop();
    }

    /// <summary>Whether there is a scroll view. It is looked up when it is first needed, since it may be added after this component.</summary>
    private bool HasScrollView()
    {
        if (!scroll) scroll = this.FindScrollView();
        return scroll;
    }

    private void Approach()
    {
        centering = centeredObject;
        if (!centering) return;
        // An endless list may shift its items meanwhile, and one with ends may be unable to centre its first and last items.
        var targetPos = scroll!.ClampToEnds(FindContentPosition(centeredObject!.Transform));
        Content.AnchoredPosition = Vector2.Lerp(Content.AnchoredPosition, targetPos, Math.Min(1, speed * Time.UnscaledDeltaTime));
        if (Vector2.Distance(Content.AnchoredPosition, targetPos) >= Tolerance) return;
        Content.AnchoredPosition = targetPos;
        centering = false;
        onCenterFinshed?.Invoke(centeredObject);
    }

    private void WaitForStop()
    {
        if (lastFramePos is { } last && Vector2.Distance(Content.AnchoredPosition, last) <= stopSpeed * Time.UnscaledDeltaTime)
        {
            reCenter(quick: false);
        }

        lastFramePos = Content.AnchoredPosition;
    }

    /// <summary>Returns the anchored position of the content that moves a child to the <see cref="FindTargetPoint"/>.</summary>
    private Vector2 FindContentPosition(Transform child)
    {
        var space = Content.Parent!;
        var offset = space.InverseTransformPoint(FindTargetPoint()) - space.InverseTransformPoint(child.Position);
        return Content.AnchoredPosition + new Vector2(scroll!.Horizontal ? offset.X : 0, scroll!.Vertical ? offset.Y : 0);
    }

    /// <summary>Returns the point to which <see cref="centerMode"/> moves a child, in world space.</summary>
    private Vector3 FindTargetPoint()
    {
        var view = scroll!.RectTransform;
        if (centerMode != CenterMode.centerOnItem) return view.TransformPoint(new Vector3(view.Rect.Center, 0));
        var first = Content.ChildCount > 0 ? ((RectTransform)Content.GetChild(0)).Rect.Size / 2 : default;
        return view.TransformPoint(new Vector3(view.Rect.X + first.X, view.Rect.YMax - first.Y, 0));
    }
}
