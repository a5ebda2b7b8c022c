namespace Engine.UI;

/// <summary>Scales the root canvas on its object with the screen's resolution.</summary>
[Exposed]
public sealed class CanvasScaler : Behaviour
{
    [Exposed, Stored] public ScaleMode Mode { get; set; } = ScaleMode.WithScreen;

    /// <summary>The resolution that the interface was designed for.</summary>
    [Exposed, Stored] public Vector2 ReferenceResolution { get; set; } = new(1334, 750);

    /// <summary>0 fits the width of the reference resolution, 1 its height; values in between blend the two.</summary>
    [Exposed, Stored] public float Match { get; set; } = 1;

    /// <summary>In <see cref="ScaleMode.Constant"/>, the pixels per unit; otherwise a factor on the computed scale.</summary>
    [Exposed, Stored] public float Factor { get; set; } = 1;

    /// <summary>Returns the pixels per unit for a screen size.</summary>
    public float GetScale(Vector2 screen)
    {
        if (Mode == ScaleMode.Constant) return Factor;
        var ratio = screen / ReferenceResolution;
        // Interpolates the logarithms, so that twice the width and half the height cancel out.
        return Factor * MathF.Pow(2, Mathx.Lerp(MathF.Log2(ratio.X), MathF.Log2(ratio.Y), Match));
    }
}
