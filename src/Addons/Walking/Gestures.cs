using Engine.Animation;

namespace Addons.Walking;

/// <summary>Lets a figure do something now and then while it stands: talk, wave.</summary>
public class Gestures : Behaviour
{
    private Animator? animator;
    private double next;

    /// <summary>The triggers of its controller, of which one goes off by chance.</summary>
    [Stored] public List<string> Triggers { get; set; } = [];

    /// <summary>Seconds from one to the next, from the least to the most.</summary>
    [Stored] public Vector2 Every { get; set; } = new(4, 9);

    protected override void OnFirstFrame()
    {
        animator = GetComponentInChildren<Animator>();
        Wait();
    }

    protected override void OnFrame()
    {
        if (Time.GameTime < next || !animator || Triggers.Count == 0) return;
        animator.SetTrigger(Triggers[SharedRandom.Range(0, Triggers.Count)]);
        Wait();
    }

    private void Wait() => next = Time.GameTime + SharedRandom.Range(Every.X, Every.Y);
}
