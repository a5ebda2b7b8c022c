using Engine.UI.Tweens;

namespace Engine.UI.Theming;

/// <summary>The appearance animation of panels: whenever it is enabled, the object fades in and moves up slightly.</summary>
[Exposed]
public sealed class Arrival : Behaviour
{
    private Tweener? tweener;
    private float risen;

    /// <summary>The distance that the object moves up, in units of the interface.</summary>
    [Exposed, Stored] public float Rise { get; set; } = 10;

    protected internal override void OnEnable()
    {
        var group = GameObject.GetOrAddComponent<CanvasGroup>();
        risen = 0;
        Move(-Rise);
        tweener = Tweener.Start(this, Theme.Current.ArrivalTime, progress =>
        {
            group.Alpha = progress;
            Move((progress - 1) * Rise);
        });
    }

    protected internal override void OnDisable()
    {
        tweener?.Stop();
        Move(0);
    }

    /// <summary>Moves the object to a height relative to its normal position; negative is below it. Adds only the change since the last call, so that
    /// other code can move the object, too.</summary>
    private void Move(float height)
    {
        if (Transform is not RectTransform rect) return;
        rect.AnchoredPosition += new Vector2(0, height - risen);
        risen = height;
    }
}
