namespace Engine.UI.Tweens;

/// <summary>Animates the object's rotation between two sets of Euler angles.</summary>
[Exposed]
public sealed class RotationTween : VectorTween
{
    [Exposed, Stored] public RotateMode rotateMode { get; set; }

    protected override void Apply(float progress)
    {
        Transform.LocalRotation = rotateMode == RotateMode.Fast
            ? Quaternion.Slerp(Mathx.Euler(from), Mathx.Euler(to), progress)
            : Mathx.Euler(At(progress));
    }
}

/// <summary>How a rotation is interpolated. The values are stored.</summary>
[Exposed]
public enum RotateMode
{
    /// <summary>Along the shortest path.</summary>
    Fast = 0,

    /// <summary>Through all angles in between, which can be several full turns.</summary>
    Full = 1,
}
