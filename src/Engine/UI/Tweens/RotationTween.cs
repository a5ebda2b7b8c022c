namespace Engine.UI.Tweens;

/// <summary>Turns the object from one set of angles to another.</summary>
[Exposed]
public sealed class RotationTween : VectorTween
{
    [Exposed, Stored] public RotateMode rotateMode { get; set; }

    protected override void Apply(float share)
    {
        Transform.LocalRotation = rotateMode == RotateMode.Fast
            ? Quaternion.Slerp(Mathx.Euler(from), Mathx.Euler(to), share)
            : Mathx.Euler(At(share));
    }
}

/// <summary>The way that a turn takes.</summary>
[Exposed]
public enum RotateMode
{
    /// <summary>The shortest one.</summary>
    Fast = 0,

    /// <summary>Through every angle between the two, also more than once round.</summary>
    Full = 1,
}
