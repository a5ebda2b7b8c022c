namespace Engine.UI;

/// <summary>Keeps the interface equally large on every screen.</summary>
[Exposed]
public sealed class CanvasScaler : Behaviour
{
    [Exposed, Stored] public ScaleMode Mode { get; set; } = ScaleMode.WithScreen;

    /// <summary>The size in units that the interface was drawn for.</summary>
    [Exposed, Stored] public Vector2 ReferenceResolution { get; set; } = new(1334, 750);

    /// <summary>0 keeps the width of the reference, 1 its height, what lies between blends the two.</summary>
    [Exposed, Stored] public float Match { get; set; } = 1;

    /// <summary>Pixels for each unit in <see cref="ScaleMode.Constant"/>, and an extra factor otherwise.</summary>
    [Exposed, Stored] public float Factor { get; set; } = 1;

    /// <summary>Pixels for each unit on a screen of the given size.</summary>
    public float GetScale(Vector2 screen)
    {
        if (Mode == ScaleMode.Constant) return Factor;
        var ratio = screen / ReferenceResolution;
        // Blending the exponents makes twice as wide and half as high cancel out.
        return Factor * MathF.Pow(2, Mathx.Lerp(MathF.Log2(ratio.X), MathF.Log2(ratio.Y), Match));
    }
}
