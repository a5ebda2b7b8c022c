using Engine.UI.Tweens;

namespace Engine.UI.Theming;

/// <summary>Lets its object fade in and rise a little whenever it is shown.</summary>
[Exposed]
public sealed class Arrival : Behaviour
{
    private Tweener? tweener;
    private float risen;

    /// <summary>How far it comes from below.</summary>
    [Exposed, Stored] public float Rise { get; set; } = 10;

    protected internal override void OnEnable()
    {
        var group = GameObject.GetOrAddComponent<CanvasGroup>();
        risen = 0;
        Move(-Rise);
        tweener = Tweener.Start(this, Theme.Current.ArrivalTime, share =>
        {
            group.Alpha = share;
            Move((share - 1) * Rise);
        });
    }

    protected internal override void OnDisable()
    {
        tweener?.Stop();
        Move(0);
    }

    /// <summary>Moves by what is missing, so that whatever else places the object is left alone.</summary>
    private void Move(float height)
    {
        if (Transform is not RectTransform rect) return;
        rect.AnchoredPosition += new Vector2(0, height - risen);
        risen = height;
    }
}
