namespace KX.Utility;

/// <summary>A curve that content keeps for the scripts.</summary>
[Exposed]
public sealed class AnimationData : Behaviour
{
    [Exposed] public AnimationCurve curve = new();
}
