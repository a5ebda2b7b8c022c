namespace KX.Utility;

/// <summary>A curve that content stores for scripts.</summary>
[Exposed]
public sealed class AnimationData : Behaviour
{
    [Exposed] public AnimationCurve curve = new();
}
