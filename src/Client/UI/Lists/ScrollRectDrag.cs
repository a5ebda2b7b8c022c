/*
 * Passes each drag event to the base scroll view, then invokes the matching callback, if one is
 * set.
 */
using Engine.UI.Controls;
using Engine.UI.Events;

namespace KX.Utility;

/// <summary>A scroll view that also notifies scripts of drags.</summary>
[Exposed]
public sealed class ScrollRectDrag : ScrollView
{
    [Exposed] public Action? callBackOnBeginDrag { get; set; }

    [Exposed] public Action? callBackOnDrag { get; set; }

    [Exposed] public Action? callBackOnEndDrag { get; set; }

    [Exposed]
    public override void OnBeginDrag(PointerEvent pointer)
    {
        base.OnBeginDrag(pointer);
        callBackOnBeginDrag?.Invoke();
    }

    [Exposed]
    public override void OnDrag(PointerEvent pointer)
    {
        base.OnDrag(pointer);
        // Runs for each drag event, whether or not the base call moved the content.
        callBackOnDrag?.Invoke();
    }

    [Exposed]
    public override void OnEndDrag(PointerEvent pointer)
    {
        // Comes first, so that the base handling can't undo what the callback changes.
        base.OnEndDrag(pointer);
        callBackOnEndDrag?.Invoke();
    }
}
