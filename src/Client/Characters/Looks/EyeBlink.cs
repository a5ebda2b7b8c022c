using System.Collections;
using Engine.Animation;

namespace KX.Game;

/// <summary>Plays a random clip of the <see cref="ClipPlayer"/> on the same object at random intervals: blinking, or a glance aside.</summary>
public sealed class EyeBlink : Behaviour
{
    private ClipPlayer? anim;
    private int lastClip = -1;

    /// <summary>The shortest time between two blinks, in seconds. The longest is <see cref="maxDuration"/>.</summary>
    [Stored] public float minDuration { get; set; } = 3;
    [Stored] public float maxDuration { get; set; } = 5;

    protected override void OnEnable()
    {
        anim = GetComponent<ClipPlayer>();
        if (anim.OrNull()?.States.Count > 0) StartRoutine(Blink());
    }

    protected override void OnDisable() => StopRoutines();

    private IEnumerator Blink()
    {
        while (true)
        {
            yield return new WaitSeconds(SharedRandom.Range(minDuration, maxDuration));
            int count = anim!.States.Count;

            // The last clip in the list is never played twice in a row.
            lastClip = SharedRandom.Range(0, lastClip == count - 1 && count > 1 ? count - 1 : count);
            anim.Play(anim.States[lastClip].Name);
        }
    }
}
