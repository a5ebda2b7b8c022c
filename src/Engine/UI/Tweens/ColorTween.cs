namespace Engine.UI.Tweens;

/// <summary>Animates the colour of the element on the object.</summary>
[Exposed]
public sealed class ColorTween : BaseTween
{
    [Exposed, Stored] public Color from { get; set; }

    [Exposed, Stored] public Color to { get; set; }

    [Exposed]
    public override void ResetTween() => Apply(0);

    protected override void Apply(float progress)
    {
        if (GetComponent<Graphic>() is { } graphic) graphic.Color = Color.Lerp(from, to, progress);
    }
}

/// <summary>Animates the opacity of the element on the object.</summary>
[Exposed]
public sealed class AlphaTween : BaseTween
{
    [Exposed, Stored] public float from { get; set; }

    [Exposed, Stored] public float to { get; set; }

    [Exposed]
    public override void ResetTween() => Apply(0);

    protected override void Apply(float progress)
    {
        if (GetComponent<Graphic>() is { } graphic) graphic.Color = graphic.Color.WithAlpha(from + ((to - from) * progress));
    }
}

/// <summary>Animates the opacity of the object and all its children.</summary>
[Exposed]
public sealed class CanvasGroupTween : BaseTween
{
    [Exposed, Stored] public float from { get; set; }

    [Exposed, Stored] public float to { get; set; }

    [Exposed]
    public override void ResetTween() => Apply(0);

    protected override void Apply(float progress) => GameObject.GetOrAddComponent<CanvasGroup>().Alpha = from + ((to - from) * progress);
}
