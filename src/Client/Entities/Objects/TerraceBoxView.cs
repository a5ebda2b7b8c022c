using Engine.Animation;
using KX.Core;

namespace KX.Game;

/// <summary>A piece of ground that breaks, falls and is restored, as scripts request.</summary>
[Exposed]
public class TerraceBoxView : View
{
    private static readonly int isBroken = Animator.HashOf("isBroken");
    private static readonly int fallRock = Animator.HashOf("fallRock");
    private static readonly int falling = Animator.HashOf("fallrock");

    private Animator? ani;

    /// <summary>Raised when the breaking animation reaches the point at which the ground gives way.</summary>
    [Exposed] public Action? onBoxBroken { get; set; }

    protected override void OnFirstFrame() => ani = GetComponent<Animator>();

    [Exposed] public void SetBroken(bool flag) => ani.OrNull()?.SetBool(isBroken, flag);

    [Exposed] public void SetFallRock() => ani.OrNull()?.SetTrigger(fallRock);

    [Exposed, CalledByClips] public void OnFallRecoverEnd() => SetBroken(false);

    /// <summary>Restores the ground: at once if it is falling, otherwise by the animation.</summary>
    [Exposed]
    public void ForceRecover()
    {
        if (!ani) return;
        if (ani.GetState().Hash == falling) ani.Play("normal");
        else if (ani.GetBool(isBroken)) SetBroken(false);
    }

    [Exposed, CalledByClips] public void OnBoxBroken() => onBoxBroken?.Invoke();
}
