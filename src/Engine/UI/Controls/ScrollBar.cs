using Engine.UI.Events;

namespace Engine.UI.Controls;

/// <summary>A scroll bar: shows which part of the content is visible, and scrolls it.</summary>
[Exposed]
public class ScrollBar : Selectable, IDragHandler
{
    private float value;
    private float size = 1;
    private float grip;

    [Exposed] public Action<float>? ValueChanged { get; set; }

    public override void ClearListeners()
    {
        base.ClearListeners();
        ValueChanged = null;
    }

    [Exposed, Stored]
    public RectTransform? Handle
    {
        get;
        set
        {
            field = value;
            if (IsActiveAndEnabled) Set(this.value, size);
        }
    }

    [Exposed, Stored] public bool IsVertical { get; set; } = true;

    /// <summary>The scroll position: 0 at the left or the bottom, 1 at the other end. Setting it doesn't call <see cref="ValueChanged"/>.</summary>
    [Exposed]
    public float Value
    {
        get => value;
        set => Set(value, size);
    }

    /// <summary>The visible fraction of the content, which is the length of the handle; at least 0.04.</summary>
    [Exposed]
    public float Size
    {
        get => size;
        set => Set(this.value, value);
    }

    protected override bool IsReachable => false;

    [Exposed]
    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!IsPressedBy(pointer) || !TryGetPlace(pointer, out float place)) return;
        float start = value * (1 - size);
        // Outside the handle, the view jumps to the pointer. On it, the handle keeps its offset to the pointer.
        grip = place >= start && place <= start + size ? place - start : size / 2;
        OnDrag(pointer);
    }

    [Exposed]
    public virtual void OnDrag(PointerEvent pointer)
    {
        if (!IsPressedBy(pointer) || State != ControlState.Pressed || size >= 1 || !TryGetPlace(pointer, out float place)) return;
        Set((place - grip) / (1 - size), size);
        ValueChanged?.Invoke(value);
    }

    /// <summary>Sets the scroll position and the length of the handle, both from 0 to 1, without calling <see cref="ValueChanged"/>.</summary>
    internal void Set(float newValue, float newSize)
    {
        value = Math.Clamp(newValue, 0, 1);
        size = Math.Clamp(newSize, 0.04f, 1);
        if (Handle.OrNull() is not { } handle) return;
        float start = value * (1 - size);
        handle.AnchorMin = IsVertical ? handle.AnchorMin with { Y = start } : handle.AnchorMin with { X = start };
        handle.AnchorMax = IsVertical ? handle.AnchorMax with { Y = start + size } : handle.AnchorMax with { X = start + size };
    }

    private bool TryGetPlace(PointerEvent pointer, out float place)
    {
        bool found = RectTransform.TryFindPoint(pointer.Position, out var point);
        var rect = RectTransform.Rect;
        place = IsVertical ? (point.Y - rect.Y) / rect.Height : (point.X - rect.X) / rect.Width;
        return found;
    }
}
