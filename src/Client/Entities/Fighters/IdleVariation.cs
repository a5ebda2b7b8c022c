using System.Collections;
using KX.Game;

namespace KX.Entites;

/// <summary>Plays a special idle animation now and then while an entity stands.</summary>
internal sealed class IdleVariation(CombatEntity entity)
{
    /// <summary>The routine that plays the animations. Reused each time the entity stands still, which is often.</summary>
    private Routine? running;

    private double next;
    private bool isSpecial;

    /// <summary>Seconds after which a standing entity may play a special idle animation.</summary>
    public static float specialIdleTime { get; set; } = 5;

    /// <summary>The probability that a standing entity plays a special idle animation whenever <see cref="specialIdleTime"/> has passed.</summary>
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
        // The special animation ends in the normal idle state, and that calls Start again.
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
