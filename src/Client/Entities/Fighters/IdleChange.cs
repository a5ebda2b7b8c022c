/*
 * Waits in rounds of specialIdleTime until a random draw falls below specialIdlePro, then sets
 * SPE_IDLE for one more round and back to 0. The routine ends there, so another variation needs
 * another Start.
 */
using System.Collections;
using KX.Game;

namespace KX.Entites;

/// <summary>Lets somebody who stands about do something else now and then.</summary>
internal sealed class IdleChange(CombatEntity entity)
{
    private Routine? running;

    /// <summary>Seconds, for all.</summary>
    public static float specialIdleTime { get; set; } = 5;

    /// <summary>How likely it is each time.</summary>
    public static float specialIdlePro { get; set; } = 0.4f;

    public void Start()
    {
        Stop();
        // Stop leaves the parameter as it was, so an interrupted variation is reset here.
        entity.SetAnimatorFloat(AnimatorView.SPE_IDLE, 0);
        if (entity.GameObject.ActiveInHierarchy) running = entity.StartRoutine(Run());
    }

    public void Stop() => running?.Stop();

    private IEnumerator Run()
    {
        double next;
        // With the defaults, a draw of 0.4 or more adds another 5 seconds.
        do
            for (next = Time.GameTime + specialIdleTime; Time.GameTime < next;) yield return null;
        while (SharedRandom.Value >= specialIdlePro);
        entity.SetAnimatorFloat(AnimatorView.SPE_IDLE, SharedRandom.Range(1, 3));
        for (next = Time.GameTime + specialIdleTime; Time.GameTime < next;) yield return null;
        entity.SetAnimatorFloat(AnimatorView.SPE_IDLE, 0);
    }
}
