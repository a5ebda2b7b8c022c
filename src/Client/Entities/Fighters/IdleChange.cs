using KX.Game;

namespace KX.Entites;

/// <summary>Lets somebody who stands about do something else now and then.</summary>
internal sealed class IdleChange(CombatEntity entity)
{
    /// <summary>Seconds, for all.</summary>
    public static float specialIdleTime { get; set; } = 5;

    /// <summary>How likely it is each time.</summary>
    public static float specialIdlePro { get; set; } = 0.4f;

    public void Start() => entity.SetAnimatorFloat(AnimatorView.SPE_IDLE, 0);

    public void Stop()
    {
    }
}
