using System.Collections;
using Engine.Rendering;
using KX.Utility;

namespace KX.Game;

/// <summary>Hides a trail for a moment when it is enabled, so that it doesn't draw a streak from its last position to the new one.</summary>
public class TrailRendererHelper : Behaviour
{
    private const float Pause = 0.1f;

    private TrailRenderer? mTrail;
    private float mTime;

    protected override void OnAdded()
    {
        mTrail = GetComponent<TrailRenderer>();
        if (mTrail) mTime = mTrail!.Lifetime;
        else GameLog.LogError($"{nameof(TrailRendererHelper)}: \"{GameObject.Name}\" has no trail");
    }

    protected override void OnEnable()
    {
        if (mTrail) StartRoutine(Wait());
    }

    protected override void OnDisable() => StopRoutines();

    private IEnumerator Wait()
    {
        mTrail!.Lifetime = 0;
        yield return new WaitSeconds(Pause);
        if (mTrail) mTrail.Lifetime = mTime;
    }
}
