using Engine.UI.Events;

namespace Engine.UI.Controls;

/// <summary>A slider: sets a number within a range.</summary>
[Exposed]
public class Slider : Selectable, IDragHandler
{
    private float value;

    /// <summary>Called with the new value, also when code changes it.</summary>
    [Exposed] public Action<float>? ValueChanged { get; set; }

    public override void ClearListeners()
    {
        base.ClearListeners();
        ValueChanged = null;
    }

    [Exposed, Stored]
    public float Min
    {
        get;
        set
        {
            field = value;
            Value = this.value;
        }
    }

    [Exposed, Stored]
    public float Max
    {
        get;
        set
        {
            field = value;
            Value = this.value;
        }
    } = 1;

    [Exposed, Stored]
    public bool WholeNumbers
    {
        get;
        set
        {
            field = value;
            Value = this.value;
        }
    }

    [Exposed, Stored]
    public float Value
    {
        get => value;
        set
        {
            if (WholeNumbers) value = MathF.Round(value);
            value = Math.Clamp(value, Min, MathF.Max(Min, Max));
            bool changed = this.value != value;
            this.value = value;
            PlaceParts();
            if (changed) ValueChanged?.Invoke(value);
        }
    }

    /// <summary>The filled part of the track, which ends at the value.</summary>
    [Exposed, Stored]
    public RectTransform? Fill
    {
        get;
        set
        {
            field = value;
            PlaceParts();
        }
    }

    [Exposed, Stored]
    public RectTransform? Handle
    {
        get;
        set
        {
            field = value;
            PlaceParts();
        }
    }

    /// <summary>The position of the value along the track, from 0 (minimum) to 1 (maximum).</summary>
    public float Share
    {
        get => Mathx.InverseLerp(Min, Max, Value);
        set => Value = Mathx.Lerp(Min, Max, value);
    }

    [Exposed]
    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (IsPressedBy(pointer)) Follow(pointer);
    }

    [Exposed]
    public virtual void OnDrag(PointerEvent pointer)
    {
        if (IsPressedBy(pointer) && State == ControlState.Pressed) Follow(pointer);
    }

    /// <summary>Handles the arrow keys. Left and right change the value: by 1 for whole numbers, else by a twentieth of the range. Up and down
    /// select the neighbours.</summary>
    [Exposed]
    public override void OnMove(MoveEvent move)
    {
        if (move.Direction.X == 0) base.OnMove(move);
        else if (IsInteractable) Value += move.Direction.X * (WholeNumbers ? 1 : (Max - Min) / 20);
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        PlaceParts();
    }

    private void Follow(PointerEvent pointer)
    {
        var track = (Handle.OrNull()?.Parent ?? Transform) as RectTransform ?? RectTransform;
        if (!track.TryFindPoint(pointer.Position, out var point)) return;
        Share = (point.X - track.Rect.X) / MathF.Max(1, track.Rect.Width);
    }

    private void PlaceParts()
    {
        float share = Share;
        if (Fill.OrNull() is { } fill) fill.AnchorMax = fill.AnchorMax with { X = share };
        if (Handle.OrNull() is not { } handle) return;
        handle.AnchorMin = handle.AnchorMin with { X = share };
        handle.AnchorMax = handle.AnchorMax with { X = share };
    }
}
