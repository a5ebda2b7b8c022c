using System.Collections;
using KX.Game;

namespace KX.Entites;

/// <summary>Lets somebody who stands about do something else now and then.</summary>
internal sealed class IdleVariation(CombatEntity entity)
{
    /// <summary>One for all the times that he stands about: they are many.</summary>
    private Routine? running;

    private double next;
    private bool isSpecial;

    /// <summary>Seconds, for all.</summary>
    public static float specialIdleTime { get; set; } = 5;

    /// <summary>How likely it is each time.</summary>
    public static float specialIdlePro { get; set; } = 0.4f;

    public void Start()
    {
        Stand(specialIdleTime);
        if (!entity.GameObject.ActiveInHierarchy) return;
        running ??= entity.StartRoutine(Run());
        running.Resume();
    }

    public void Stop() => running?.Stop();

    private IEnumerator Run()
    {
        while (true)
        {
            if (Time.GameTime >= next) Change();
            yield return null;
        }
    }

    private void Stand(float seconds)
    {
        (isSpecial, next) = (false, Time.GameTime + seconds);
        entity.SetAnimatorFloat(AnimatorView.SPE_IDLE, 0);
    }

    private void Change()
    {
        // What is special ends in the usual way to stand, and that starts all of this again.
        if (isSpecial)
        {
            Stand(float.PositiveInfinity);
            return;
        }

        next = Time.GameTime + specialIdleTime;
        isSpecial = SharedRandom.Value < specialIdlePro;
        if (isSpecial) entity.SetAnimatorFloat(AnimatorView.SPE_IDLE, SharedRandom.Range(1, 3));
    }
}
