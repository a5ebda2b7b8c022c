namespace KX.Utility;

/// <summary>Stores a curve for scripts, which read it with <see cref="SkillUtility.GetCurve"/>.</summary>
[Exposed]
public sealed class AnimationData : Behaviour
{
    [Exposed] public AnimationCurve curve = new();
}
